/*
 * Turns one record of a waybill's history into the picture path and the Chinese sentence of its
 * row. The operation code picks an entry from a table; the entry's number goes into the path of an
 * svg, and the placeholders in its text are filled from two names in the same record. Nothing is
 * kept between calls.
 */
import { OPERATION, type WaybillTrack } from '@common/waybill'

/** The pictures under /static/track/. */
const ICON = {
  proof: 1,
  place: 2,
  rejected: 3,
  edited: 4,
  deleted: 5,
  created: 6,
  passed: 7,
  truck: 8,
  signed: 9,
  out: 10,
  in: 11,
}

/**
 * The `undefined` in the type makes a reader of the table handle a code without an entry; a plain
 * Record would pretend that each number has one.
 */
const ENTRIES: Record<number, [icon: number, text: string] | undefined> = {
  [OPERATION.created]: [ICON.created, '{operator}创建运单，司机{driver}承运'],
  [OPERATION.edited]: [ICON.edited, '{operator}修改运单'],
  [OPERATION.deleted]: [ICON.deleted, '{operator}删除运单'],
  [OPERATION.reachedLoading]: [ICON.place, '司机{operator}到达装货点'],
  [OPERATION.loadingReported]: [ICON.proof, '{operator}提交装货凭证'],
  [OPERATION.loadingPassed]: [ICON.passed, '{operator}装货审核通过'],
  [OPERATION.loadingRejected]: [ICON.rejected, '{operator}装货审核驳回'],
  [OPERATION.loadingReportedAgain]: [ICON.proof, '{operator}重新提交装货凭证'],
  [OPERATION.departed]: [ICON.truck, '司机{operator}出发'],
  [OPERATION.arrived]: [ICON.place, '司机{operator}到达'],
  [OPERATION.unloadingReported]: [ICON.proof, '{operator}提交卸货凭证'],
  [OPERATION.unloadingPassed]: [ICON.passed, '{operator}卸货审核通过'],
  [OPERATION.unloadingRejected]: [ICON.rejected, '{operator}卸货审核驳回'],
  [OPERATION.unloadingReportedAgain]: [ICON.proof, '{operator}重新提交卸货凭证'],
  [OPERATION.signed]: [ICON.signed, '{operator}已签收'],
  [OPERATION.leftLoading]: [ICON.out, '{operator}司机离开装货点'],
  [OPERATION.nearingDestination]: [ICON.in, '{operator}司机驶入目的地'],
}

/** The picture and the sentence of a track row; undefined for an unknown operation. */
export function headingOf({ operation, operatorName, handleUserName }: WaybillTrack) {
  const entry = ENTRIES[operation]
  if (!entry) return undefined
  // The keys must match the words between braces in ENTRIES. A word without a key, or a name that
  // is null or undefined, becomes an empty string: `created` with operatorName 'A' and no
  // handleUserName reads 'A创建运单，司机承运'.
  const names: Record<string, string | undefined> = {
    operator: operatorName,
    driver: handleUserName,
  }
  return {
    icon: `/static/track/${entry[0]}.svg`,
    text: entry[1].replace(/\{(\w+)\}/g, (_, name: string) => names[name] ?? ''),
  }
}
