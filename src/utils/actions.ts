/** Something that the user can do: a button of an `ActionBar`, or an entry of one of its menus. */
export interface Action {
  label: string
  /** Where given, the action is offered only while this holds. */
  when?: unknown
  /** Absent for a step that leads on: the first such button, or menu that holds one, is filled. */
  look?: 'plain' | 'danger'
  run(): unknown
}

export interface BarMenu {
  label: string
  entries: Action[]
}

export const offered = <Entry extends Action>(actions: Entry[]) =>
  actions.filter((action) => !('when' in action) || action.when)
