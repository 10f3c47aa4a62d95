/*
 * Mounts one form in a page, works on it as a user would, and checks when leaving asks, waits or
 * simply goes. `openForm` puts the page's `unsaved` and `save` into variables that the tests
 * share, and returns the user's actions as functions. These send the DOM events on which a field's
 * value is stored before it changes; a change without them counts as the form's own.
 */
import { flushPromises } from '@vue/test-utils'
import { beforeEach, expect, test, vi } from 'vitest'
import { h, nextTick, reactive } from 'vue'
import ChoiceField from '@/components/form/ChoiceField.vue'
import FormField from '@/components/form/FormField.vue'
import PickField from '@/components/form/PickField.vue'
import SearchBar from '@/components/list/SearchBar.vue'
import { confirm, isAsking } from '@/kit/feedback'
import { leavePages } from '@/kit/guards'
import { navigateBack } from '@/kit/navigation'
import { usePage } from '@/kit/page'
import { stack, topPage } from '@/kit/stack'
import { mountInPage } from '../../tests/support/mount'
import { useSave } from './useSave'
import { useUnsaved, type Unsaved } from './useUnsaved'

vi.mock('@/kit/feedback')
vi.mock('@/kit/navigation')

const send = vi.fn<() => Promise<{ code: number }>>()
let unsaved: Unsaved
let save: () => Promise<void>

beforeEach(() => {
  // This also drops replies set earlier, so `send` gets its usual one only afterwards.
  vi.resetAllMocks()
  send.mockResolvedValue({ code: 200 })
})

/** A form whose customer is chosen elsewhere, as in a sheet. */
async function openForm() {
  const form = reactive({ name: '甲', kind: 1, customer: '' })
  const model = <Field extends keyof typeof form>(field: Field) => ({
    modelValue: form[field],
    'onUpdate:modelValue': (value: unknown) => Object.assign(form, { [field]: value }),
  })
  // The tap lands outside the input, which is then looked up through the `.van-field` around both.
  const beside = () => h('button', { onClick: () => (form.name = '丙') }, '定位')
  const KINDS = [1, 2].map((value) => ({ value, label: `第${value}种` }))

  const { screen } = await mountInPage(() => {
    // `goBack` finds the page through `topPage`, and `useSave` looks in the stack to see whether
    // its page is covered.
    stack.value = [usePage().page]
    unsaved = useUnsaved()
    // This call also guards the page and watches its fields, which `useUnsaved` alone does not.
    // Both share one set of entries, kept by page context.
    save = useSave({ send }).save
    return () => [
      h(SearchBar, { placeholder: '搜索' }),
      h(FormField, { placeholder: '名称', ...model('name') }, { end: beside }),
      h(ChoiceField<number>, { label: '种类', options: KINDS, ...model('kind') }),
      h(PickField, { label: '客户', value: form.customer }),
    ]
  })

  return {
    async type(placeholder: string, text: string) {
      const input = screen.get(`[placeholder=${placeholder}]`)
      // `setValue` changes the value first and then sends `input`, which is not listened for.
      // Without this event the typing would go unnoticed.
      await input.trigger('focusin')
      await input.setValue(text)
    },
    tap: (text: string) =>
      screen
        .findAll('.van-radio, .pick-field, .van-field button')
        .find((field) => field.text().includes(text))!
        .trigger('click'),
    // It reaches `tap` through `this`, so call it on the form rather than destructure it.
    async choose(customer: string) {
      await this.tap('客户')
      form.customer = customer
      await nextTick()
    },
    form,
  }
}
type Form = Awaited<ReturnType<typeof openForm>>

/** Whether the page holds the way back. */
const goBack = () => [...topPage.value!.backHandlers].some((holds) => holds())

/** What a tapped notification opens. */
const openChats = vi.fn()

const [line, file] = [{}, '/a.pdf']

// Neither a touch nor a change is enough alone: the form may set its customer untouched, and a
// look at the choices changes nothing.
test.each<[asks: boolean, after: string, steps: (form: Form) => unknown]>([
  [false, 'nothing', () => {}],
  [false, 'what the form filled in by itself', ({ form }) => (form.customer = '甲')],
  [false, 'a search', ({ type }) => type('搜索', '甲')],
  [false, 'a look at the choices', ({ tap }) => tap('客户')],
  [true, 'typing', ({ type }) => type('名称', '乙')],
  [true, 'emptying a field', ({ type }) => type('名称', '')],
  [true, 'a button that fills the field beside it', ({ tap }) => tap('定位')],
  [true, 'a choice in sight', ({ tap }) => tap('第2种')],
  [true, 'a choice in a sheet', (form) => form.choose('乙')],
  [true, 'a file or a line', () => unsaved.toggle(file)],
])('going back asks: %s, after %s', async (asks, _, steps) => {
  await steps(await openForm())
  await nextTick()
  expect(goBack()).toBe(asks)
})

test('a tapped notification closes a form, covered or not, only once nothing is lost or the user agrees', async () => {
  const form = await openForm()
  // A copy of the page lies on top, so the form with its entries is now the covered one.
  stack.value = [topPage.value, { ...topPage.value! }]
  await leavePages(openChats)
  expect(openChats).toHaveBeenCalledTimes(1)

  await form.type('名称', '乙')
  // While another question is open, the attempt ends without asking a second one.
  vi.mocked(isAsking).mockReturnValueOnce(true)
  await leavePages(openChats)
  expect(confirm).not.toHaveBeenCalled()
  // No answer is set for `confirm` here, which counts as staying, so the count remains 1.
  await leavePages(openChats)
  expect(openChats).toHaveBeenCalledTimes(1)
  vi.mocked(confirm).mockResolvedValue(true)
  await leavePages(openChats)
  expect(openChats).toHaveBeenCalledTimes(2)
})

test('what was entered and taken back again leaves nothing to ask', async () => {
  const form = await openForm()
  await form.type('名称', '乙')
  await form.tap('第2种')
  await form.choose('乙')
  unsaved.toggle(line)
  expect(goBack()).toBe(true)

  // Compared is what each field showed at its first touch. The name went from 甲 to 乙 and back, so
  // it counts as unchanged.
  await form.type('名称', '甲')
  await form.tap('第1种')
  await form.choose('')
  // The form answers its own reactive copy of it.
  unsaved.toggle(reactive(line))
  expect(goBack()).toBe(false)
})

test('while it is being saved, the way back waits: a refusal keeps the page, a success leaves it', async () => {
  const form = await openForm()
  await form.type('名称', '乙')
  // The counts add up over both rounds. Had the attempts of the refused round only been put off,
  // the second would end with 2.
  for (const [code, left] of [
    [500, 0],
    [200, 1],
  ]) {
    send.mockResolvedValueOnce({ code })
    // Not awaited, so that both ways out are tried while the save is still under way.
    const saved = save()
    expect(goBack()).toBe(true)
    leavePages(openChats)
    await saved
    await flushPromises()
    expect(navigateBack).toHaveBeenCalledTimes(left)
    expect(openChats).toHaveBeenCalledTimes(left)
  }
  expect(confirm).not.toHaveBeenCalled()
  expect(goBack()).toBe(false)
})
