/*
 * Checks the home page, its tabs and the code scanner, for a visitor and for a user who is logged
 * in. Several tests put a prepared reply in front of one service call and then trigger that call
 * by switching tabs or scanning, so the reply must be in place before the step that asks for it.
 * The scanner gets its picture from a canvas that replaces the camera in the page.
 */
import { expect, PEOPLE, test } from './support/road'
import { answer } from './support/steps'

/** The rows of a QR code that reads "desk-42", one bit for each square. */
const LOGIN_CODE = [
  2081919, 1071681, 1531485, 1530205, 1527133, 1066561, 2086271, 7168, 1071822, 404380, 1196398,
  1650652, 1991665, 5429, 2081450, 1065054, 1526402, 1524720, 1525683, 1065956, 2086162,
]

/** Runs in the browser: a camera that looks at the code. */
function pointCameraAt(rows: number[]) {
  // The replacement lives in the loaded page and would be lost with a reload. Each request for the
  // camera gets a fresh canvas and stream.
  navigator.mediaDevices.getUserMedia = async () => {
    const canvas = Object.assign(document.createElement('canvas'), { width: 290, height: 290 })
    // Capturing starts before the drawing, because a canvas stream delivers frames when the canvas
    // is painted.
    const stream = canvas.captureStream()
    const pen = canvas.getContext('2d')!
    pen.fillStyle = '#fff'
    pen.fillRect(0, 0, 290, 290)
    pen.fillStyle = '#000'
    // The highest of the 21 bits is the leftmost square: x = 0 reads bit 20 and x = 20 reads bit
    // 0. Squares are 10 pixels wide, so the code takes 210 and leaves a white margin of 40 on each
    // side of the 290.
    rows.forEach((row, y) => {
      for (let x = 0; x < 21; x++)
        if ((row >> (20 - x)) & 1) pen.fillRect(40 + x * 10, 40 + y * 10, 10, 10)
    })
    return stream
  }
}

test('a visitor sees menu, notices and rows, and business leads to the login', async ({
  phoneOf,
}) => {
  const phone = await phoneOf()
  await phone.sees('注册账号', '新手指南', /总采购 \(元\)\s*0\.00/)
  await phone.sees('待您审批的单据')
  await phone.tap('采购付款')
  await phone.isAt('/pages/login/login')

  await phone.page.goBack()
  await phone.tab('我的')
  await phone.sees('暂未登录，立即登录', '选择企业', '版本更新')
})

test('the figures are fresh at each showing, outlast a failure, and go with the login', async ({
  phoneOf,
}) => {
  const phone = await phoneOf(PEOPLE.trader)
  // The reply is prepared while another tab is showing, since the figures are requested on the
  // return to the home tab.
  async function returnWith(reply: object) {
    await phone.tab('我的')
    await phone.sees('陈立')
    await answer(phone, /\/getIndexInfo$/, reply)
    await phone.tab('首页')
  }
  await phone.sees('采购开单')

  await returnWith({ code: 200, data: { DSKAmount: 98765432109.5 } })
  await phone.sees('98765432109.50')

  // The earlier amount must stay on screen next to the error, not fall back to zero.
  await returnWith({ code: 500, msg: '统计暂不可用' })
  await phone.isTold('统计暂不可用')
  await phone.sees('98765432109.50')

  // This code ends the login, so the visitor's page appears and the user's figures must go with
  // it.
  await returnWith({ code: 401 })
  await phone.sees('注册账号')
  await expect(phone.screen).not.toContainText('98765432109.50')
})

test('workbench, search and personal centre open their pages', async ({ phoneOf }) => {
  const phone = await phoneOf(PEOPLE.trader)
  await phone.sees('采购开单')
  await phone.type('请输入您要搜索的信息', '司机')
  await phone.tap('司机管理')
  await phone.isAt('/pages/express/express-driver-list/express-driver-list')
  await phone.back()

  await phone.tab('工作台')
  await phone.tap('仓库管理')
  await phone.isAt('/pages/warehouseed/warehouse/index')
  await phone.back()
  await phone.screen.getByRole('button', { name: '设置' }).tap()
  await phone.sees('销售管理设置')
  await phone.back()

  await phone.tab('我的')
  await phone.tap('清除缓存')
  await phone.isTold('缓存清理完成')
  // A visitor reads `选择企业` here, so the firm's name shows that clearing the cache did not log the
  // user out.
  await phone.tap('上海申澜钢铁贸易有限公司')
  await phone.isAt('/pages/my/company/company-list/company-list')
})

test('a workbench that could not be read says so and can be read again', async ({ phoneOf }) => {
  const phone = await phoneOf(PEOPLE.trader)
  await phone.sees('采购开单')
  await answer(phone, /\/getAppUserMenuList$/, { code: 500, msg: '菜单暂不可用' })
  await phone.tab('工作台')
  await phone.isTold('菜单暂不可用')

  // Removes the prepared reply, so that the second attempt reaches the real service.
  await phone.page.unrouteAll()
  await phone.tap('重新加载')
  await phone.sees('采购管理')
})

test('a scanned code goes to the service, which decides', async ({ phoneOf }) => {
  const phone = await phoneOf(PEOPLE.trader)
  const scan = () => phone.screen.getByRole('button', { name: '扫一扫' }).tap()
  await phone.page.evaluate(pointCameraAt, LOGIN_CODE)

  await phone.sees('数据总览')
  // With the network off the same code brings only a network error: the app passes no judgement on
  // it by itself.
  await phone.page.context().setOffline(true)
  await scan()
  await phone.isTold('网络连接失败')
  await phone.page.context().setOffline(false)

  // The call is recognised by its body, which carries the service path. The wait begins before the
  // scan so that the request is not missed.
  const sent = phone.page.waitForRequest((call) => !!call.postData()?.includes('/auth/scanLogin'))
  await scan()
  expect((await sent).postDataJSON().data.scanUuid).toBe('desk-42')
  await phone.isTold('二维码无效或已过期')

  // The code is the same as before and only the reply differs, so success depends on the service
  // alone.
  await answer(phone, /\/auth\/scanLogin$/, { code: 200 })
  await scan()
  await phone.isTold('扫码成功！')
})
