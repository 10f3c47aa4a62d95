import type { DemoTruck } from '@server/service/fleet/seed'
import type { Phone } from './phone'
import { fillIn, openFromWorkbench, pick, sheetCloses } from './steps'

// The steps that fill the directories which a deal chooses from.

/** Adds a card to the partner form and types into its fields. */
export async function addCard(phone: Phone, button: string, fields: Record<string, string>) {
  await phone.screen.getByRole('button', { name: button, exact: true }).tap()
  await fillIn(phone, fields, phone.screen.locator('.entry').last())
}

/** From anywhere to the directory that the workbench has this entry for. */
export async function addPartner(phone: Phone, entry: string, name: string, taxNumber: string) {
  await openFromWorkbench(phone, entry)
  await phone.tap('+新增')
  await fillIn(phone, { 公司名称: name, 统一社会信用代码: taxNumber, 联系电话: '057382000001' })
  await phone.chooseRegion('公司地址', '浙江省', '嘉兴市', '南湖区')
  const account = {
    银行名称: '华岳银行',
    开户行: '南湖支行',
    开户行行号: '3133',
    银行账号: '620001',
  }
  await addCard(phone, '银行信息', account)
  await addCard(phone, '联系人', { 联系人: '沈一', 手机号: '13500000001' })
  await phone.tap('立即新增')
  await phone.sees(`${name}浙江省-嘉兴市-南湖区`)
}

export async function typePlate(phone: Phone, keys: Iterable<string>) {
  await phone.tap('车牌号')
  for (const name of [...keys, '完成'])
    await phone.front.getByRole('button', { name, exact: true }).tap()
  await sheetCloses(phone)
}

/** From anywhere to the list of trucks: a carrier's truck, with its first driver. */
export async function addTruck(phone: Phone, { carrier, truckNum, drivers }: DemoTruck) {
  await openFromWorkbench(phone, '车辆管理')
  await phone.tap('+新增')
  await pick(phone, '所属企业', [new RegExp(carrier)])
  await typePlate(phone, truckNum)
  await pick(phone, '车辆类别', ['半挂式平板'])
  await fillIn(phone, { 载重量: '33', 司机姓名: drivers[0], 司机手机号: '13611112222' })
  await phone.tap('保存提交')
  await phone.sees(`${truckNum} - 半挂式平板`)
}

/** From anywhere: the three parts that a contract's project is composed of. */
export async function addProjectName(phone: Phone, name: string, address: string, year: string) {
  async function add(tab: string, text: string, enter: () => Promise<void>) {
    await phone.screen.getByRole('tab', { name: tab }).tap()
    await phone.tap('新增')
    await enter()
    await phone.tap('确认')
    await sheetCloses(phone)
    await phone.sees(text)
  }
  await openFromWorkbench(phone, '项目名称')
  await add('项目名称', name, () => phone.type('请输入项目名称', name))
  await add('地址', address, () => phone.type('请输入地址', address))
  await add('时间', year, async () => {
    await phone.tap('年份')
    await phone.tap(year, phone.screen.locator('.bottom-sheet'))
  })
}
