/*
 * Seeds the buying firm's delivery projects and then its purchase plans, posting both through the
 * routes as the trader, so the data passes the same checks as a user's. The names in `SITES` and
 * `PLANS` double as lookup keys for other seeds and tests. Projects have to come first, because a
 * plan's form finds them by name.
 */
import { PEOPLE } from '../account/seed'
import { CONTRACTS } from '../contracts/seed'
import type { Demo } from '../core/demo'
import { PARTNERS } from '../partners/seed'
import { makePlan } from './demo'

/** The names of some of the buying firm's delivery projects; `demoProject` reads one. */
export const SITES = {
  homes: '临港人才公寓一期',
  school: '滨江实验学校教学楼',
  bridge: '秦淮河大桥主桥',
  depot: '智慧物流园A区仓库',
  longNamed: '长三角一体化示范区综合交通枢纽及配套地下空间开发工程第二标段',
}

/** The names of its plans; `demoPlan` reads one. */
export const PLANS = {
  /** Two lines for two delivery projects. */
  rebar: '公寓及学校首批钢筋采购计划',
  secondRebar: '公寓主体结构钢筋采购计划',
  plate: '大桥钢箱梁板材采购计划',
  secondPlate: '大桥桥面板补充采购计划',
  sections: '物流园H型钢采购计划',
  secondSections: '物流园二号库型钢采购计划',
}

const { customer, customerWithChoices } = PARTNERS
const { homes, school, bridge, depot, longNamed } = SITES

/** Name, receiving organisation, "province city district street", receiver. */
// prettier-ignore
const PROJECTS = [
  ['庐景花园二期', '合肥庐景置业有限公司', '安徽省 合肥市 包河区 花园大道369号', '潘勇'],
  ['滨湖商务中心', '合肥庐景置业有限公司', '安徽省 合肥市 包河区 云谷路1200号', '杜娟'],
  ['北仑港区钢结构厂房', '宁波甬帆钢结构有限公司', '浙江省 宁波市 北仑区 进港路88号', '沈波'],
  ['梅山会展中心屋盖', '宁波甬帆钢结构有限公司', '浙江省 宁波市 北仑区 梅山大道5号', '叶青'],
  ['江宁快速路高架三标', customerWithChoices, '江苏省 南京市 江宁区 诚信大道998号', '丁磊'],
  ['宝山体育馆', customer, '上海市 上海市 宝山区 永清路700号', '顾明'],
  [longNamed, customerWithChoices, '江苏省 苏州市 吴江区 汾湖大道558号东侧施工区三号门钢筋加工棚', '欧阳志远'],
  [depot, customer, '江苏省 苏州市 相城区 望亭物流大道16号', '陆峰'],
  [bridge, customerWithChoices, '江苏省 南京市 江宁区 秦淮路桥头项目部', '蒋伟'],
  [school, customer, '上海市 上海市 浦东新区 滨江大道2800号', '许婷'],
  [homes, customer, '上海市 上海市 浦东新区 环湖西二路888号', '钱进'],
]

/**
 * Sites go to the contract's lines in turn, so a single site takes all of them, while the last row
 * alternates between `homes` and `school`. Rows are created from top to bottom.
 */
const PLAN_SKETCHES: [name: string, contractCode: string, ...sites: string[]][] = [
  [PLANS.secondSections, CONTRACTS.sections, depot],
  [PLANS.secondPlate, CONTRACTS.plate, bridge],
  [PLANS.secondRebar, CONTRACTS.rebar, homes],
  [PLANS.sections, CONTRACTS.sections, depot],
  [PLANS.plate, CONTRACTS.plate, bridge],
  [PLANS.rebar, CONTRACTS.rebar, homes, school],
]

export async function seedPlans(demo: Demo) {
  const trader = demo.as(PEOPLE.trader)

  for (const [at, [projectName, projectCompany, place, receivePerson]] of PROJECTS.entries()) {
    // Splits at each space into exactly four parts, so a street must not contain one: anything
    // after a further space would be dropped.
    const [province, city, district, receiveAddress] = place.split(' ')
    // The address is city and district joined without a space, as in 上海市浦东新区. Adding the row's
    // index gives each receiver a different telephone number.
    await trader.post('/steel/purchase/project', {
      projectName,
      projectCompany,
      projectAddress: city + district,
      receivePerson,
      receivePersonTel: String(13500002001 + at),
      province,
      city,
      district,
      receiveAddress,
    })
  }
  for (const [name, contractCode, ...sites] of PLAN_SKETCHES) {
    await makePlan(trader, { name, contractCode, sites })
  }
}
