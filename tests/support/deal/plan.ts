import type { Phone } from '../phone'
import { goodsLine } from '../steps'

export const PLAN_LIST = '/pages/purchaseplan/purchaseplan-list'

/** In a form with the row "关联销售合同": links the approved sales contract with this number. */
export async function linkSalesContract(phone: Phone, contractCode: string) {
  await phone.tap('关联销售合同')
  await phone.isAt('/pages/purchaseplan/sales-contract')
  await phone.tap(`合同编号：${contractCode}`)
}

/** In the open line dialog: sends the line to this delivery project. */
export async function chooseSite(phone: Phone, site: string) {
  await phone.tap('项目')
  await phone.tap(new RegExp(`^\\s*${site}`))
}

/** Gives the plan form's lines, in their order, these delivery projects. */
export async function assignSites(phone: Phone, sites: string[]) {
  for (const [at, site] of sites.entries()) {
    await phone.tap('编辑', goodsLine(phone, at))
    await chooseSite(phone, site)
    await phone.tap('确认修改')
  }
}

interface Plan {
  name: string
  contractCode: string
  /** A delivery project for each of the contract's goods lines. */
  sites: string[]
}

/** From the plan list, and back to it: makes a plan for the goods of an approved sales contract. */
export async function makePlan(phone: Phone, { name, contractCode, sites }: Plan) {
  await phone.tap('新增')
  await phone.type('请输入采购计划名称', name)
  await linkSalesContract(phone, contractCode)
  await assignSites(phone, sites)
  await phone.attach()
  await phone.tap('保存提交')
  await phone.isTold('采购计划新增成功')
  await phone.isAt(PLAN_LIST)
  await phone.sees(name)
}
