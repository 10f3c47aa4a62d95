/*
 * Gives the Chinese word for a field name of a call body, so that a refusal can name the field as
 * pages do. The table is put together once, when the module loads, from the labels of the office
 * forms and the entries written out here. The latter come second, so they win where a name is in
 * both.
 */
import { OFFICE_KINDS } from '@common/office-forms'

/**
 * A kind with a list adds an entry for the list itself, under its title, and one for each field of
 * its rows: two fields and a list of three give six entries. Where kinds share a name, the label
 * of the last one stays.
 */
const officeFields = OFFICE_KINDS.flatMap(({ fields, items }) => [
  ...fields,
  ...(items ? [{ name: items.name, label: items.title }, ...items.fields] : []),
])

/**
 * What pages call the fields and lists of call bodies, for refusals. Where pages differ, it is the
 * word that suits them all.
 */
const WORDS: Record<string, string> = {
  ...Object.fromEntries(officeFields.map(({ name, label }) => [name, label])),

  // Lists, each by what one of its rows is.
  bankList: '银行账户',
  contactsList: '联系人',
  itemList: '产品',
  receiveAddressList: '收货地址',
  steelContractPricing: '账期',
  steelItemList: '产品',
  waybillAcceptAll: '运单',

  // Weights.
  actualWeight: '装车重量',
  changeWeight: '重量',
  dischargeWeight: '卸车重量',
  preWeight: '重量',
  publishWeight: '重量',
  replenishWeight: '补货重量',
  ruturnWeight: '退货重量',
  statementWeight: '重量',
  truckLoadWeight: '载重量',
  weight: '采购重量',

  // Prices, amounts and shares.
  applyPrice: '申请金额',
  collectionMoney: '回款金额',
  contractProportion: '回款比例',
  endStockWeight: '仓储费',
  floatPrice: '浮动价格',
  freight: '运费',
  freightPrice: '运费',
  invoiceAlreadyAmount: '已开票金额',
  invoicePrice: '发票金额',
  netPrice: '当日网价',
  otherAmount: '价差利息金额',
  payPrice: '付款金额',
  paymentPrice: '预付金额',
  price: '价格',
  rate: '年利率',
  receivePrice: '收款金额',
  sdjustPrice: '调整金额',
  selfLiftPrice: '自提价格',
  statementBasicprice: '基准价',
  statementFreight: '运费',
  statementInterest: '贴息费',
  statementPrice: '单价',
  statementTotalPrice: '总价',
  statementTrimprice: '调整幅度',
  sundryCharges: '杂费',
  taxRate: '税率',
  totalAmount: '发票金额',
  totalPrice: '金额',
  unitPrice: '单价',

  // Days, times and counts.
  collectionTime: '回款时间',
  contractDays: '账期天数',
  contractTime: '签订时间',
  deliveryTime: '装货时间',
  dischargeTime: '卸货时间',
  invoiceTime: '开票时间',
  noticeTime: '日期',
  payEndTime: '付款时间',
  publishDeliverTime: '装货时间',
  publishEndTime: '报价截止时间',
  publishReceiveTime: '卸货时间',
  purchaseTime: '采购时间',
  receiveTime: '到货时间',
  starStatus: '评分',
  warehouseGrade: '评分',

  // Texts, which may be too long.
  content: '内容',
  contractContent: '合同内容',
  contractCode: '合同编号',
  contractName: '合同名称',
  entName: '企业名称',
  examineText: '审批意见',
  invoiceNum: '发票号码',
  invoiceNumber: '发票号码',
  name: '名称',
  payReason: '事由',
  project: '项目名称',
  projectAddress: '项目地址',
  projectName: '项目名称',
  receiveAddress: '收货地址',
  receiveCompany: '收货单位',
  receiveName: '收货人',
  receiveTel: '收货人手机号',
  remark: '备注',
  remark1: '价差利息备注',
  tel: '联系电话',
  title: '标题',
}

/**
 * The key is turned into text first, so a list index 0 is looked up as '0' and a symbol does not
 * throw. The answer may be undefined, so a caller needs a wording that does without it.
 */
export const wordFor = (field: PropertyKey | undefined): string | undefined => WORDS[String(field)]
