/*
 * Chooses the actions of a waybill by its status, tested in order. A reported loading or unloading
 * returns early with a rejection and a confirmation, so the general list is not offered beside
 * them. Confirming a report and uploading the proof oneself lead to the same page, as both use the
 * same handlers.
 */
import { WAYBILL, WAYBILL_ON_THE_TRUCK, type Waybill } from '@common/waybill'
import { navigateTo } from '@/kit/navigation'
import type { Route } from '@/kit/page-table'
import type { Action } from '@/utils/actions'

/** What a waybill offers in its state. A driver's report is decided before anything else. */
export function actionsFor({ id, status }: Waybill): Action[] {
  // Navigates nowhere yet: it returns a handler bound to this waybill's id.
  const open = (route: Route) => () => navigateTo(route, { id })
  const load = open('/pages/express/express-detail/express-sure')
  const unload = open('/pages/express/express-detail/express-xiehuo-sure')

  if (status === WAYBILL.loadingReported) {
    return [
      {
        label: '装货驳回',
        look: 'danger',
        run: open('/pages/express/zhuanghuobohui/zhuanghuobohui'),
      },
      { label: '装货确认', run: load },
    ]
  }
  if (status === WAYBILL.unloadingReported) {
    return [
      { label: '卸货驳回', look: 'danger', run: open('/pages/express/xiehuobohui/xiehuobohui') },
      { label: '卸货确认', run: unload },
    ]
  }
  // A rejected loading can be done again, so it offers the upload just as a waybill that still
  // awaits loading does.
  const mayLoad = status === WAYBILL.awaitsLoading || status === WAYBILL.loadingRejected
  return [
    { label: '修改', look: 'plain', run: open('/pages/express/express-edit/edit-express') },
    { label: '上传装车凭证', when: mayLoad, run: load },
    { label: '上传卸车凭证', when: WAYBILL_ON_THE_TRUCK.includes(status), run: unload },
  ]
}
