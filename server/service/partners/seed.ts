/*
 * Fills the demo with each firm's own accounts and contract wording, then with the partner
 * directories of the buying and the supplying firm. The former are written straight to the store;
 * partners are posted as a trader would, so they pass the same parsing and duplicate check. Short
 * sketches are expanded into full companies whose numbers all derive from a serial, which makes
 * them distinct and the same on every run.
 */
import type { CompanyFields, RelationType } from '@common/company'
import { firms, membersOf } from '../account/people'
import { BUYING_FIRM, PEOPLE, SUPPLYING_FIRM } from '../account/seed'
import type { Actor, Demo } from '../core/demo'
import { DEMO_FILES } from '../core/demo-files'
import { accounts, contractDefaults, ROLE } from './records'

/** The buying firm's partners. Each has one account and one contact, unless its key says otherwise. */
export const PARTNERS = {
  /** The supplying firm, which keeps the buying firm as a customer. */
  settledSupplier: SUPPLYING_FIRM.entName,
  supplier: '江阴澄岳特钢有限公司',
  supplierWithChoices: '马鞍山皖川钢材有限公司',
  supplierWithoutAccount: '邯郸赵岭板材有限公司',
  supplierWithoutContact: '天津沽源泰管业有限公司',
  longNamedSupplier: '内蒙古包头市草原鹿鸣稀土新材料与特种钢铁供应链管理集团有限责任公司',
  customer: '上海浦筑建设工程有限公司',
  customerWithChoices: '南京宁拓路桥工程有限公司',
  carrier: '唐山顺驰货运有限公司',
  carrierWithChoices: '上海沪骏物流有限公司',
  provider: '上海吴淞汇仓储服务有限公司',
  providerWithChoices: '无锡锡衡金属加工有限公司',
}

/** Name, "province city district street", and how many accounts and contacts. */
type Sketch = [entName: string, place: string, accountCount?: number, contactCount?: number]

/**
 * Order matters in these lists: the last two of each also go to the supplying firm, so a sketch
 * appended here pushes another out of its directory.
 */
const SUPPLIERS: Sketch[] = [
  [PARTNERS.supplierWithoutAccount, '河北省 邯郸市 复兴区 建设大街52号', 0, 1],
  [PARTNERS.supplierWithoutContact, '天津市 天津市 静海区 大邱庄恒泰路9号', 1, 0],
  ['鞍山辽岳型钢有限公司', '辽宁省 鞍山市 铁西区 环钢路31号'],
  ['日照海岚钢材有限公司', '山东省 日照市 岚山区 沿海路600号'],
  ['武汉楚江源钢铁有限公司', '湖北省 武汉市 青山区 冶金大道128号', 1, 3],
  ['柳州桂岭线材有限公司', '广西壮族自治区 柳州市 柳北区 北雀路77号'],
  ['太原晋桓不锈钢有限公司', '山西省 太原市 尖草坪区 恒山路15号', 2, 1],
  ['常州延陵盛钢管有限公司', '江苏省 常州市 武进区 延政中路208号'],
  [
    PARTNERS.longNamedSupplier,
    '内蒙古自治区 包头市 昆都仑区 河西工业园区金属深加工产业园纬三路16号',
  ],
  [PARTNERS.supplierWithChoices, '安徽省 马鞍山市 雨山区 九华西路88号', 2, 2],
  [PARTNERS.supplier, '江苏省 无锡市 江阴市 滨江东路297号'],
]

const CUSTOMERS: Sketch[] = [
  ['合肥庐景置业有限公司', '安徽省 合肥市 包河区 徽州大道1100号'],
  ['宁波甬帆钢结构有限公司', '浙江省 宁波市 北仑区 泰山路45号'],
  [PARTNERS.customerWithChoices, '江苏省 南京市 江宁区 双龙大道1698号', 2, 2],
  [PARTNERS.customer, '上海市 上海市 浦东新区 金海路2011号'],
]

const CARRIERS: Sketch[] = [
  ['徐州彭达运输有限公司', '江苏省 徐州市 铜山区 北京南路36号'],
  [PARTNERS.carrierWithChoices, '上海市 上海市 宝山区 蕰川路1800号', 2, 2],
  [PARTNERS.carrier, '河北省 唐山市 丰南区 迎宾路120号'],
]

const PROVIDERS: Sketch[] = [
  [PARTNERS.providerWithChoices, '江苏省 无锡市 惠山区 钱桥大街58号', 2, 2],
  [PARTNERS.provider, '上海市 上海市 宝山区 铁力路785号'],
]

const BANKS = ['华岳银行', '江澜商业银行', '通汇银行']
const NAMES = [
  '周海',
  '吴静',
  '郑斌',
  '何丽',
  '高翔',
  '林芳',
  '马骏',
  '徐蕾',
  '宋涛',
  '韩梅',
  '曹阳',
]

const CONTRACT_WORDING = [
  '一、质量标准：按国家现行标准执行，随货附质量证明书。',
  '二、计量方式：以过磅重量为准，合理磅差为千分之三。',
  '三、质量异议：需方应在收货后七日内书面提出。',
  '四、争议解决：双方协商解决；协商不成的，向合同签订地人民法院起诉。',
]

/**
 * Pads but never cuts: 100 at length 5 gives 00100, while a longer serial would lengthen the
 * number.
 */
const digits = (serial: number, length: number) => String(serial).padStart(length, '0')

/**
 * The result depends on serial and position, so the same serial gives the same bank and account
 * numbers again. Only the first account is named after the district; later ones share one branch
 * name.
 */
const accountsIn = (place: CompanyFields, serial: number, length: number) =>
  Array.from({ length }, (_, at) => ({
    tenantBankName: BANKS[(serial + at) % BANKS.length],
    tenantBankDeposit: `${place.city}${at ? '城东' : place.district}支行`,
    tenantOpenNum: `3132900${digits(serial, 4)}${at}`,
    tenantBankNum: `62170012880${digits(serial, 6)}0${at}`,
  }))

/**
 * The defaults replace only a missing count, so an explicit 0 really yields an empty list. The
 * place must hold exactly three spaces, since anything after a fourth would be dropped.
 */
function sketched([entName, place, accountCount = 1, contactCount = 1]: Sketch, serial: number) {
  const [province, city, district, address] = place.split(' ')
  const qualificationNum = `91000000MA3KS${digits(serial, 5)}`
  const tel = `400820${digits(serial, 4)}`
  const company = { entName, qualificationNum, tel, province, city, district, address }
  return {
    ...company,
    bankList: accountsIn(company, serial, accountCount),
    contactsList: Array.from({ length: contactCount }, (_, at) => ({
      name: NAMES[(serial + at) % NAMES.length],
      tel: `136000${digits(serial, 4)}${at}`,
    })),
  }
}

/** No page edits a firm's own accounts and wording, so they are stored directly. */
function furnishFirms({ context, as }: Demo) {
  for (const firm of firms.all(context)) {
    const members = membersOf(context, firm.id)
    // Acting as the firm's first member makes the firm the owner of what is stored, so every firm
    // needs at least one member by now.
    const { call } = as(members[0].phonenumber, firm.id)
    for (const account of accountsIn(firm, firm.id, 2)) {
      // A companyId equal to the owning firm marks the account as the firm's own and not a
      // partner's.
      accounts.create(call, { ...account, companyId: firm.id })
    }
    const contractContent = CONTRACT_WORDING.map((clause) => `<p>${clause}</p>`).join('')
    // This kind is not firm-owned, so firmId has to be given explicitly.
    contractDefaults.insert(call, {
      firmId: firm.id,
      contractContent,
      filesListContent: DEMO_FILES.contract,
    })
  }
}

export async function seedPartners(demo: Demo) {
  furnishFirms(demo)
  const buyer = demo.as(PEOPLE.trader)
  const seller = demo.as(PEOPLE.supplierTrader)

  const add = (keeper: Actor, relationType: RelationType, partner: object) =>
    keeper.post('/system/tenant/company/insertCompany', { ...partner, relationType })
  /** A demo firm as the other one keeps it: with its first account and its trader. */
  const asPartner = (firm: CompanyFields, { call }: Actor) => ({
    ...firm,
    bankList: accountsIn(firm, call.firmId, 1),
    contactsList: [{ name: call.user.nickName, tel: call.user.phonenumber }],
  })

  const directories: [RelationType, Sketch[]][] = [
    [ROLE.supplier, SUPPLIERS],
    [ROLE.customer, CUSTOMERS],
    [ROLE.carrier, CARRIERS],
    [ROLE.provider, PROVIDERS],
  ]
  for (const [role, sketches] of directories) {
    // Serials stay unique across roles while a list has fewer than 100 sketches. The third
    // supplier, in role 1, gets 102 and a credit code ending in 00102.
    const companies = sketches.map((sketch, at) => sketched(sketch, role * 100 + at))
    // Awaited one at a time, so that partners are stored in list order.
    for (const company of companies) await add(buyer, role, company)
    // The supplying firm knows the last two of each role as well.
    for (const company of companies.slice(-2)) await add(seller, role, company)
  }
  // Each firm keeps the other, because a firm shows its own particulars only to those it has as
  // partners. The account copied here uses the firm id as its serial, as in furnishFirms, so its
  // number matches the firm's first own account.
  await add(buyer, ROLE.supplier, asPartner(SUPPLYING_FIRM, seller))
  await add(seller, ROLE.customer, asPartner(BUYING_FIRM, buyer))
}
