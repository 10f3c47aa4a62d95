/*
 * Drives the partner directories through a simulated phone, from the contacts tab to the lists,
 * forms and detail pages behind it. The first test carries one customer through its whole life, so
 * each step builds on the record left by the step before. The other two cover opening a chat from
 * a colleague's name and keeping a form usable while the server is down.
 */
import { PARTNERS } from '@server/service/partners/seed'
import { addCard } from './support/directories'
import { expect, PEOPLE, test } from './support/road'
import { openFromWorkbench, pickGoods, pickPartner } from './support/steps'

const CONTACTS_TAB = '/pages/maillist/maillist'
const NAME = '嘉兴禾川钢材有限公司'

test('a customer is added, found in its directory, edited and picked', async ({ phoneOf }) => {
  test.slow()
  const phone = await phoneOf(PEOPLE.trader, CONTACTS_TAB)
  await phone.tap('我的客户')
  await phone.tap('+新增')

  await phone.type('公司名称', NAME)
  await phone.type('统一社会信用代码', '91330400MA9KS00001')
  await phone.type('联系电话', '057382000001')
  await phone.tap('立即新增')
  await phone.isTold('请选择省市区')
  await phone.chooseRegion('公司地址', '浙江省', '嘉兴市', '南湖区')
  // The loop variable doubles as the label of the form field, through the shorthand property in
  // the account object.
  for (const 银行账号 of ['620001', '620002']) {
    const account = { 银行名称: '华岳银行', 开户行: '南湖支行', 开户行行号: '3133', 银行账号 }
    await addCard(phone, '银行信息', account)
  }
  await addCard(phone, '联系人', { 联系人: '沈一', 手机号: '13500000001' })
  await addCard(phone, '联系人', { 联系人: '沈二', 手机号: '13500000002' })
  await phone.tap('立即新增')

  await phone.isAt('/pages/maillist/customer-list')
  await phone.tap(NAME)
  await phone.sees('浙江省嘉兴市南湖区', '620001', '620002', '沈一', '沈二')

  await phone.tap('修改信息')
  await phone.chooseRegion('公司地址', '江苏省', '苏州市', '吴江区')
  await phone.type('银行账号', '620003')
  // Removing a contact reports success before 立即修改 is tapped, so it does not wait for the form to
  // be saved.
  await phone.screen.getByLabel('删除联系人信息').first().tap()
  await phone.isTold('删除成功')
  await phone.tap('立即修改')

  await phone.isAt('/pages/customer/customer-detail/customer-detail')
  await phone.sees('江苏省苏州市吴江区', '620003', '620002', '沈二')
  // Comes after the wait for the new values, because a negative check would also pass on a page
  // that has not loaded yet.
  await expect(phone.screen).not.toContainText(/620001|沈一/)

  // Taken while the detail page is still open, so that a user of another company can try the very
  // same address.
  const { pathname, search } = new URL(phone.page.url())
  const stranger = await phoneOf(PEOPLE.supplierTrader, pathname + search)
  await stranger.sees('客商不存在或无权查看')

  await openFromWorkbench(phone, '创建合同')
  await pickPartner(phone, '请选择客户名称', NAME, '南湖支行-620002', '沈二')
  await phone.sees(
    NAME,
    '91330400MA9KS00001',
    '620002',
    '沈二',
    '13500000002',
    '江苏省苏州市吴江区',
  )
  await expect(await pickGoods(phone, '角钢', 'Q355B', '63×6')).toContainText('角钢 Q355B-63×6')
})

test('a tap on a colleague opens the chat with them', async ({ phoneOf }) => {
  const phone = await phoneOf(PEOPLE.trader, CONTACTS_TAB)
  await phone.sees('李敏', '王建国')
  await expect(phone.screen).not.toContainText('陈立')
  await phone.tap('李敏')
  await phone.isAt('/pages/msg/chat')
  await expect(phone.page).toHaveURL(/conversation_id=\d+$/)
})

test('a provider form outlasts an outage, and ends on the directory', async ({
  phoneOf,
  server,
}) => {
  const phone = await phoneOf(PEOPLE.trader, CONTACTS_TAB)
  await phone.tap('我的服务商')
  await phone.tap(PARTNERS.providerWithChoices)
  await phone.tap('修改信息')
  await phone.type('公司名称', NAME)

  await server.kill()
  // The deletion needs the server, so with the server down it must fail and leave both accounts in
  // the form.
  await phone.screen.getByLabel('删除银行信息').first().tap()
  await phone.isTold('网络连接失败')
  await expect(phone.screen.getByLabel('银行账号')).toHaveCount(2)

  await server.start()
  await phone.tap('立即修改')
  await phone.isAt('/pages/maillist/server-list')
  await phone.sees(NAME)
})
