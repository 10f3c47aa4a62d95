/*
 * Follows a user through the account settings: changing name and picture, changing the password,
 * and losing membership of a company while the app is open. Calls made straight to the server
 * stand beside the phone's taps, to change data behind its back or to ask which password still
 * works.
 */
import { BUYING_FIRM } from '@server/service/account/seed'
import { expect, PEOPLE, test } from './support/road'
import { SAMPLES } from './support/samples'
import { DEMO_CODE, DEMO_PASSWORD } from './support/server'
import { answer } from './support/steps'

const SETTINGS = '/pages/my/settings/settings/settings'

test('a user changes name and picture, and logs out', async ({ phoneOf, server }) => {
  const phone = await phoneOf(PEOPLE.trader, '/pages/my/my')
  await phone.screen.getByRole('button', { name: '设置', exact: true }).tap()
  await phone.sees('陈立')

  // A second login renames the user behind the phone's back, so the form has to show the name as
  // it stands now, not the 陈立 seen before.
  const onTablet = await server.tokenOf(PEOPLE.trader)
  await server.call('put', '/system/user/profile', { nickName: '陈立立' }, onTablet)
  await phone.tap('昵称')
  await expect(phone.screen.getByPlaceholder('请修改姓名')).toHaveValue('陈立立')
  await phone.type('请修改姓名', '陈小立')
  await phone.tap('确认修改')
  await phone.isAt(SETTINGS)
  await phone.sees('陈小立')

  await phone.tap('上传头像')
  await phone.choose(phone.screen.getByText('选择图片'), SAMPLES.picture)
  await phone.tap('确认上传')
  await phone.isAt(SETTINGS)
  const avatar = phone.screen.locator('.user-avatar')
  await expect(avatar).toHaveAttribute('src', /\/files\/.*\.jpg$/)
  // The address alone would not prove that the picture loads; its natural width does.
  await expect(avatar).toHaveJSProperty('naturalWidth', 400)

  await phone.tap('退出登录')
  await phone.isAt('/pages/index/new_index')
  await phone.tab('工作台')
  await phone.isAt('/pages/login/login')
})

test('a changed password logs out, and is the one that logs in', async ({ phoneOf, server }) => {
  const phone = await phoneOf(PEOPLE.trader, SETTINGS)
  await phone.tap('修改密码')
  await phone.type('请输入旧密码', DEMO_PASSWORD)
  await phone.type('请输入新密码', 'new-secret')
  await phone.type('请输入确认密码', 'new-secrte')
  await phone.tap('立即修改')
  await phone.isTold('确认密码和新密码不一致')

  // A firm's own service may end the login with the old password.
  await answer(phone, /logout/, { code: 401 })
  await phone.type('请输入确认密码', 'new-secret')
  await phone.tap('立即修改')
  await phone.isAt('/pages/login/login')
  // Going back from the login must not reopen the settings of the ended login.
  await phone.back()
  await phone.isAt('/pages/index/new_index')

  async function logIn(password: string) {
    const { uuid } = await server.call('get', '/code')
    const login = { username: PEOPLE.trader, password, code: DEMO_CODE, uuid, loginType: 1 }
    return (await server.call('post', '/auth/ksnlogin', login)).code
  }
  // The calls run one after the other: the old password is refused with 500, the new one gets 200.
  expect([await logIn(DEMO_PASSWORD), await logIn('new-secret')]).toEqual([500, 200])
})

test('who is taken out of the company while the app is open is led to their others', async ({
  phoneOf,
  embedded,
}) => {
  const phone = await phoneOf(PEOPLE.trader, '/')
  await phone.sees('采购付款')
  await embedded.admin('member', 'remove', BUYING_FIRM.entName, PEOPLE.trader, PEOPLE.manager)
  // The first try meets the loss and is told to choose a company; the second is led to the list of
  // those left.
  await phone.tap('采购订单')
  await phone.sees('请先选择企业')
  await phone.back()
  await phone.tap('采购订单')
  await phone.isAt('/pages/my/company/company-list/company-list')
  await phone.sees('苏州青禾金属材料有限公司')
})
