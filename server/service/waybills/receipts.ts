/*
 * Keeps a receipt beside each unloaded waybill and lets a user sign it on a page with its own
 * address. `keepReceipt` follows the waybill and makes, resets or removes the receipt. `invite`
 * gives out an address and stores the hash of its key; the page finds the receipt again by that
 * hash. Signing changes the waybill, and the receipt gets its signed state by following it, so the
 * state of the two is set in one direction only.
 */
import {
  DELIVERY_RECEIPT,
  type DeliveryReceipt,
  type DeliveryReceiptRow,
} from '@common/delivery-receipt'
import { pick } from '@common/loose'
import { OPERATION, WAYBILL, WAYBILL_UNLOADED } from '@common/waybill'
import { isMember, users } from '../account/people'
import type { Call, Context, OpenCall } from '../core/call'
import { HOSTED, keyedAddress } from '../core/hosted'
import { stateMoved } from '../core/flow'
import { FirmKind, type Owned } from '../core/kind'
import { refuse } from '../core/reply'
import { filterNumber, listPage, resource } from '../core/resource'
import { get, open, post } from '../core/route'
import { checkSeen } from '../core/saves'
import { digest } from '../core/secrets'
import { standInPage } from '../core/stand-in'
import { requirementOf } from './dispatching'
import {
  isSigned,
  tracks,
  WAYBILL_PATHS as PATHS,
  waybillFlow,
  waybills,
  type WaybillRecord,
} from './records'

/**
 * `status` repeats what the waybill's state says, so that lists can filter by it; it is set from
 * the waybill and not by itself.
 */
interface ReceiptFields {
  waybillId: number
  status: number
  /** The hashed key of the latest address for signing it, and the user who asked for that address. */
  keyHash?: string
  signerId?: number
}

const receipts = new FirmKind<ReceiptFields>('deliveryReceipt', {
  label: '签收单',
  indexes: ['waybillId', 'keyHash'],
})

/** What one signs for: what the receipt shows, and between whom. Telephones can be corrected meanwhile. */
export function signedFor({ updateTime, deliverAddress, parties, ...waybill }: WaybillRecord) {
  // `index.ts` passes this to `follow` along with `keepReceipt`, so a change in these values
  // spends the address. What is taken out above, such as `updateTime`, may change without that; of
  // the parties, just these three names count.
  return [waybill, parties?.pushCompany, parties?.publishReceiveCompany, parties?.consigneeName]
}

/** A waybill has a receipt while it is unloaded, whether a step or a correction made it so. */
export function keepReceipt(context: Context, waybill: WaybillRecord) {
  const ofWaybill = { waybillId: waybill.id }
  if (!WAYBILL_UNLOADED.includes(waybill.status)) return receipts.removeAll(context, ofWaybill)

  const { unsigned, signed } = DELIVERY_RECEIPT
  const status = isSigned(waybill) ? signed : unsigned
  // An existing receipt is updated and not replaced, so it keeps its id when a waybill is
  // corrected from one unloaded state to another.
  const receipt = receipts.first(context, ofWaybill)
  // An address holds only for what was to be signed for when it was given out.
  if (receipt) return receipts.update(context, receipt, { status, keyHash: undefined })
  // The receipt belongs to the waybill's owner, not to whoever made the change that led to it.
  const ownership = pick(waybill, ['firmId', 'sysUserId', 'sysUserName'])
  receipts.insert(context, { ...ofWaybill, ...ownership, status })
}

/**
 * Serves the page and `tripOf` alike. The state is checked at this point because the waybill may
 * have moved on since the page was opened. The receipt isn't touched here: the update brings
 * `keepReceipt` along, which marks it as signed and clears its key.
 */
export function signWaybill(context: Context, waybill: WaybillRecord, operatorName: string) {
  if (!waybillFlow.allows(waybill, 'sign')) refuse(stateMoved(waybills))
  waybills.update(context, waybill, { status: WAYBILL.signed })
  tracks.insert(context, { waybillId: waybill.id, operation: OPERATION.signed, operatorName })
}

function row(context: Context, receipt: Owned<ReceiptFields>): DeliveryReceiptRow {
  const waybill = waybills.get(context, receipt.waybillId)
  const { pushCompany } = requirementOf(context, waybill)
  return {
    ...pick(receipt, ['id', 'waybillId', 'status', 'createTime']),
    pushCompany,
    truckNum: waybill.truckNum,
  }
}

function detail(receipt: Owned<ReceiptFields>, call: Call): DeliveryReceipt {
  const waybill = waybills.get(call, receipt.waybillId)
  // What is shown is mostly the waybill's, so its id is noted and not the receipt's; `invite`
  // checks that same id.
  call.subjects.add(waybill.id)
  return {
    ...row(call, receipt),
    expressWaybillAccept: {
      ...pick(waybill, ['truckNum', 'status']),
      expressDriver: { tel: waybill.phonenumber },
      expressOrder: requirementOf(call, waybill),
      // One signs for what has arrived, not for what was loaded.
      itemList: waybill.itemList.map((line) => ({ ...line, actualWeight: line.dischargeWeight })),
    },
  }
}

const list = (call: Call) =>
  listPage(
    call,
    receipts,
    { firm: call.firmId, firmId: filterNumber(call.input.tenantId) },
    { equal: ['waybillId'], contain: ['sysUserName'], row: (receipt) => row(call, receipt) },
  )

const SIGN = `${HOSTED}/receipt`

const page = standInPage('确认签收', '/static/signing.svg')
/**
 * `spent` answers for an unknown key, a replaced or cleared one and a signer who has left, without
 * telling them apart.
 */
const PAGES = {
  asking: page(
    '电子签收（模拟）',
    '本页由内置服务提供，用于代替真实的电子签收，只记录签收结果，不会加盖电子印章。',
    '确认签收',
  ),
  signed: page('签收已完成', '请点击左上角返回。'),
  spent: page('签收链接已失效', '请返回后重新发起签收。'),
}

/**
 * Asking again overwrites `keyHash`, so a receipt has one address at a time and the one before it
 * finds nothing. The key itself goes out in the address and only its hash is kept.
 */
function invite(call: Call) {
  const receipt = receipts.own(call, call.input.id)
  if (receipt.status !== DELIVERY_RECEIPT.unsigned) refuse('该运单已签收')
  checkSeen(call, receipt.waybillId, '该运单已被修改')
  const { url, keyHash } = keyedAddress(SIGN)
  receipts.update(call, receipt, { keyHash, signerId: call.user.id })
  return { webviewUrl: url }
}

/** Whoever has left the firm signs nothing for it on a page that is still open. */
function receiptToSign(call: OpenCall) {
  // The key from the path is hashed before the search, as the receipt holds no plain key to
  // compare it with.
  const receipt = receipts.first(call, { keyHash: digest(call.path.key) })
  if (receipt?.signerId && isMember(call, receipt.firmId, receipt.signerId)) return receipt
}

/**
 * The page is open without a login, so the name comes from the `signerId` that `invite` stored. A
 * second post finds no receipt, since signing has cleared the key, and gets the `spent` page.
 */
function sign(call: OpenCall) {
  const receipt = receiptToSign(call)
  if (!receipt) return PAGES.spent
  const { nickName } = users.get(call, receipt.signerId)
  signWaybill(call, waybills.get(call, receipt.waybillId), nickName)
  call.touched.add(receipt.waybillId)
  return PAGES.signed
}

/**
 * The two `open` routes share one address: GET just shows the page, and POST signs. Both look the
 * receipt up anew, so a page opened in time can still be too late to sign.
 */
export const receiptRoutes = [
  get(`${PATHS.receipt}/list`, list),
  ...resource(PATHS.receipt, receipts, { getVisible: detail }),
  post(`${PATHS.receipt}/signIn`, invite, { adds: true }),
  open.get(`${SIGN}/:key`, (call) => (receiptToSign(call) ? PAGES.asking : PAGES.spent)),
  open.post(`${SIGN}/:key`, sign),
]
