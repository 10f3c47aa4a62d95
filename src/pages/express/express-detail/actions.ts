import { WAYBILL, WAYBILL_ON_THE_TRUCK, type Waybill } from '@common/waybill'
import { navigateTo } from '@/kit/navigation'
import type { Action } from '@/utils/actions'

/** What a waybill offers in its state. A driver's report is decided before anything else. */
export function actionsFor({ id, status }: Waybill): Action[] {
  const open = (page: string) => () => navigateTo(`/pages/express/${page}`, { id })
  const load = open('express-detail/express-sure')
  const unload = open('express-detail/express-xiehuo-sure')

  if (status === WAYBILL.loadingReported) {
    return [
      { label: '装货驳回', look: 'danger', run: open('zhuanghuobohui/zhuanghuobohui') },
      { label: '装货确认', run: load },
    ]
  }
  if (status === WAYBILL.unloadingReported) {
    return [
      { label: '卸货驳回', look: 'danger', run: open('xiehuobohui/xiehuobohui') },
      { label: '卸货确认', run: unload },
    ]
  }
  const mayLoad = status === WAYBILL.awaitsLoading || status === WAYBILL.loadingRejected
  return [
    { label: '修改', look: 'plain', run: open('express-edit/edit-express') },
    { label: '上传装车凭证', when: mayLoad, run: load },
    { label: '上传卸车凭证', when: WAYBILL_ON_THE_TRUCK.includes(status), run: unload },
  ]
}
