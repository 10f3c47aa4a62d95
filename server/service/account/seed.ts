/*
 * Fills the demo database with four firms and six people who share the demo password. seedPeople
 * inserts the firms first, since each person is saved with the ids of the firms they belong to.
 * The exported constants let other code find the same logins and firms.
 */
import type { Demo } from '../core/demo'
import { hashPassword } from './passwords'
import { addUser, firms } from './people'

/** The demo logins. */
export const PEOPLE = {
  trader: '13800000001',
  manager: '13800000002',
  director: '13800000003',
  supplierTrader: '13900000001',
  supplierManager: '13900000002',
  newcomer: '13700000001',
}

/**
 * The corporateName is also the director's name below, so this firm's legal representative has an
 * account.
 */
export const BUYING_FIRM = {
  entName: '上海申澜钢铁贸易有限公司',
  qualificationNum: '91310113MA1KS00011',
  isAuth: 1,
  corporateName: '王建国',
  tel: '021-56000001',
  province: '上海市',
  city: '上海市',
  district: '宝山区',
  address: '友谊路1588号钢贸大厦18层',
}

export const SUPPLYING_FIRM = {
  entName: '唐山北辰钢铁销售有限公司',
  qualificationNum: '91130208MA0KS00022',
  isAuth: 1,
  corporateName: '刘海峰',
  tel: '0315-5100002',
  province: '河北省',
  city: '唐山市',
  district: '丰润区',
  address: '林荫路66号',
}

/**
 * Not certified: its trader belongs to it, but identify gives no firmId for it.
 */
export const TRADERS_SECOND_FIRM = {
  entName: '苏州青禾金属材料有限公司',
  qualificationNum: '91320507MA2KS00033',
  isAuth: 0,
  corporateName: '陈立',
  tel: '0512-65000003',
  province: '江苏省',
  city: '苏州市',
  district: '相城区',
  address: '春申湖中路20号',
}

const NEWCOMERS_FIRM = {
  entName: '杭州远岚建材有限公司',
  qualificationNum: '91330109MA2KS00044',
  isAuth: 0,
  corporateName: '孙晓',
  tel: '0571-82000004',
  province: '浙江省',
  city: '杭州市',
  district: '萧山区',
  address: '市心北路108号',
}

export async function seedPeople({ context }: Demo) {
  // The names on the left follow the order of the list, so both must change together.
  const [buying, supplying, second, newcomers] = [
    BUYING_FIRM,
    SUPPLYING_FIRM,
    TRADERS_SECOND_FIRM,
    NEWCOMERS_FIRM,
  ].map((firm) => firms.insert(context, firm).id)

  const people = [
    { phonenumber: PEOPLE.trader, nickName: '陈立', firmIds: [buying, second] },
    { phonenumber: PEOPLE.manager, nickName: '李敏', firmIds: [buying] },
    { phonenumber: PEOPLE.director, nickName: '王建国', firmIds: [buying] },
    { phonenumber: PEOPLE.supplierTrader, nickName: '赵强', firmIds: [supplying] },
    { phonenumber: PEOPLE.supplierManager, nickName: '刘海峰', firmIds: [supplying] },
    { phonenumber: PEOPLE.newcomer, nickName: '孙晓', firmIds: [newcomers], isAuth: 0 },
  ]
  // Hashed once for everybody, as scrypt is slow on purpose; all six rows therefore hold the same
  // salt and hash.
  const passwordHash = await hashPassword(context.settings.demoPassword)
  // The default of 1 fills in only where isAuth is absent, so the newcomer's 0 stays.
  for (const { isAuth = 1, ...person } of people) {
    const realName = isAuth ? person.nickName : undefined
    addUser(context, { ...person, isAuth, realName, avatar: '', passwordHash })
  }
}
