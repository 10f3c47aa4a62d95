import { REVIEW_EDITABLE, type Reviewed } from '@common/review'
import type { Approval } from '@/composables/useApproval'
import { navigateTo } from '@/kit/navigation'
import type { Route } from '@/kit/page-table'
import type { Action } from '@/utils/actions'

/** "修改" is offered in every state, and says so where the state forbids it. */
export const editAction = (
  { id, status }: Reviewed,
  editor: Route,
  approval: Approval,
  warning = '此订单当前状态不可修改',
): Action => ({
  label: '修改',
  look: 'plain',
  run: () =>
    REVIEW_EDITABLE.includes(status) ? navigateTo(editor, { id }) : approval.refuse(warning),
})
