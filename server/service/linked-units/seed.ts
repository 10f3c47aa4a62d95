/*
 * Fills the trader's address book with two units through the same route that users post to, so
 * they pass the form's checks and their contacts get ids.
 */
import type { LinkedUnitFields } from '@common/linked-unit'
import { PEOPLE } from '../account/seed'
import type { Demo } from '../core/demo'

/**
 * The order counts: the last unit is the newest and lists first. The contact list's test relies on
 * that and on three contacts in all.
 */
const UNITS: LinkedUnitFields[] = [
  {
    memberFullname: '唐山丰港钢材仓储有限公司',
    tel: '0315-5200018',
    province: '河北省',
    city: '唐山市',
    district: '丰南区',
    areaCode: '130207',
    address: '临港大道88号',
    remark: '提货须提前一天预约',
    contactsList: [
      { name: '韩磊', tel: '13600000101' },
      { name: '田雨', tel: '13600000102' },
    ],
    bankList: [{ bankName: '华岳银行', bankDeposit: '唐山丰南支行', bankNum: '6200130207000018' }],
  },
  {
    memberFullname: '上海临港新筑项目管理有限公司',
    tel: '021-58200036',
    province: '上海市',
    city: '上海市',
    district: '浦东新区',
    areaCode: '310115',
    address: '环湖西二路36号',
    contactsList: [{ name: '顾明', tel: '13600000103' }],
    bankList: [],
  },
]

export async function seedLinkedUnits({ as }: Demo) {
  for (const unit of UNITS) await as(PEOPLE.trader).post('/steel/steel/company', unit)
}
