/*
 * Turns the order form into the body that is sent. `orderBody` lays the form's values over a base
 * of nulls, then puts the recomputed lines, addresses and totals on top, so a stale figure in the
 * form cannot get through under those names.
 */
import { myFixed } from '@common/decimal'
import { isYes } from '@common/flag'
import { documentTotals, withFigures, type GoodsItem } from '@common/goods-line'
import { addressChecks, type PurchaseOrderForm, type ReceiveAddress } from '@common/purchase-order'

/**
 * Joined to each payee's prefix, as in `seller` + `BankId` = `sellerBankId`, which gives 3 × 7 =
 * 21 names. Changing a part changes all three payees.
 */
const PAYEE_PARTS = [
  'Id',
  'BankId',
  'BankName',
  'BankDeposit',
  'BankNum',
  'ContactId',
  'ContactTel',
]

/** Every body holds these, as null where the form has no value. */
const ALWAYS_SENT = [
  ...['seller', 'carrier', 'sundery'].flatMap((payee) => PAYEE_PARTS.map((part) => payee + part)),
  'carrierName',
  'carrierContactName',
  'sunderyName',
  'sunderyContactName',
  'entName',
  'sellerCode',
  'sellerTel',
  'sellerSpareName',
  'sellerAddress',
  'province',
  'city',
  'district',
  'qualificationNum',
  'tel',
  'customerId',
  'tenantBankDeposit',
  'tenantBankNum',
  'paymentStatus',
  'paymentPrice',
  'salesUserId',
  'salesUserName',
  'contractId',
  'contractCode',
  'contentContent',
  'receiveCompanyId',
  'receiveCompany',
  'receiveName',
  'receiveTel',
  'receiveProvince',
  'receiveCity',
  'receiveDistrict',
  'receiveAddress',
]

/**
 * The four figures come from `withFigures` and are spread last, so they replace whatever the line
 * held. They are rounded to two decimals.
 */
function lineBody(line: GoodsItem) {
  const { totalPrice, fsuunitPrice, freightTotal, sundryTotalCharges } = withFigures(line)
  return {
    ...line,
    totalPrice: myFixed(totalPrice, 2),
    fsuunitPrice: myFixed(fsuunitPrice, 2),
    freightTotal: myFixed(freightTotal, 2),
    sundryTotalCharges: myFixed(sundryTotalCharges, 2),
  }
}

/** An address that is hidden was filled in, or came with the order; a blank one means nothing. */
const isSent = (address: ReceiveAddress) =>
  !isYes(address.removed) || addressChecks(address).some(([filled]) => filled)

/**
 * Repeats the three region parts as one list, in the order province, city, district, beside the
 * separate fields.
 */
const addressBody = (address: ReceiveAddress) => ({
  ...address,
  receiveAreaInfo: [address.receiveProvince, address.receiveCity, address.receiveDistrict],
})

/** The form as it is sent, rounded figures as text. Submitting is a step of the detail page. */
export function orderBody(form: PurchaseOrderForm) {
  // The seller's name and contact name are left out of an order without an `id`; one that has an
  // `id` sends them.
  const { sellerName, sellerContactName, ...fields } = form
  // An undefined value would overwrite the null below it, and JSON would then drop the key. Null,
  // 0 and empty text pass the filter.
  const given = Object.entries(form.id ? form : fields).filter(([, value]) => value !== undefined)
  // Taken from the form's unrounded lines, not from the texts of `lineBody`. `totalTotalPrice` and
  // `sundryTotalCharges` go out unrounded.
  const totals = documentTotals(form.itemList)
  return {
    ...Object.fromEntries(ALWAYS_SENT.map((name) => [name, null])),
    sellerAreaInfo: [],
    fsuunitPrice: 0,
    ...(Object.fromEntries(given) as typeof fields),
    itemList: form.itemList.map(lineBody),
    receiveAddressList: form.receiveAddressList.filter(isSent).map(addressBody),
    totalWeight: myFixed(totals.totalWeight, 3),
    totalMoney: myFixed(totals.totalMoney, 2),
    carrierPrice: myFixed(totals.carrierPrice, 2),
    sunderyPrice: myFixed(totals.sunderyPrice, 2),
    totalTotalPrice: totals.totalTotalPrice,
    sundryTotalCharges: totals.sunderyPrice,
    isSubmit: 0,
  }
}
