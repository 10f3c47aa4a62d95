/*
 * Covers help, sharing, the support chat, the first-launch guide, the older home page and the app
 * update. Downloads are compared by their content: one helper catches the file that a button
 * yields, and another draws a downloaded picture in the browser and reads the QR code from its
 * pixels. The guide and update tests depend on the order of their visits, as a later one relies on
 * what an earlier one left or on a reply set in between.
 */
import { readFileSync } from 'node:fs'
import jsQR from 'jsqr'
import type { Phone } from './support/phone'
import { expect, PEOPLE, test } from './support/road'
import { answer } from './support/steps'

const HOME = '/pages/index/new_index'
const PACKAGE = 'https://updates.example/kestrine.apk'

/**
 * The wait and the tap start together, because the download may begin before the tap has returned.
 * The result is the file's bytes.
 */
async function downloadBy(phone: Phone, button: string) {
  const [download] = await Promise.all([phone.page.waitForEvent('download'), phone.tap(button)])
  return readFileSync(await download.path())
}

/**
 * Only plain data passes between the test and the page, so the picture goes in as a list of
 * numbers and 150 × 150 × 4 = 90000 colour values come back. Without a readable code the result is
 * undefined, which fails the comparison.
 */
async function scan(phone: Phone, png: Buffer) {
  const { pixels, side } = await phone.page.evaluate(
    async (bytes) => {
      const picture = await createImageBitmap(new Blob([new Uint8Array(bytes)]))
      const side = 150
      const pen = new OffscreenCanvas(side, side).getContext('2d')!
      pen.drawImage(picture, 0, 0, side, side)
      return { pixels: [...pen.getImageData(0, 0, side, side).data], side }
    },
    [...png],
  )
  return jsQR(new Uint8ClampedArray(pixels), side, side)?.data
}

test('the personal centre leads to help, the article and a QR code that scans', async ({
  phoneOf,
  server,
}) => {
  const phone = await phoneOf(PEOPLE.trader, '/pages/my/my')
  await phone.tap('帮助与反馈')
  await phone.tap('如何完成第一笔生意？')
  await phone.tap('查看')
  await phone.sees('一笔生意', '请平台管理员添加')
  await phone.back()
  await phone.tap('如何切换企业？')
  await phone.sees('再选择一家已认证的企业')
  await phone.tap('忘记密码怎么办？')
  // Opening another question folds up the one that was open.
  await expect(phone.screen).not.toContainText('再选择一家已认证的企业')
  await phone.tap('反馈意见')
  await phone.sees('不会被保存或发送')
  await phone.tap('确认提交')
  await phone.isAt('/pages/my/help/help')
  await phone.back()

  await phone.tap('关于我们')
  await phone.sees('移动业务平台')
  await phone.back()

  await phone.tap('分享给好友')
  await phone.tap('二维码')
  // Agreeing loads the page anew. The download may be tapped only after that, and the wait has to
  // be set up before the tap that causes the load.
  await Promise.all([phone.page.waitForEvent('load'), phone.tap('同意')])
  expect(await scan(phone, await downloadBy(phone, '二维码'))).toBe(`${server.url}/`)
})

test('the support chat refuses a text that is too long, and keeps the others', async ({
  phoneOf,
}) => {
  const phone = await phoneOf(PEOPLE.trader, '/pages/my/kefu/kefu')
  // This text of 500 characters must be refused and must not be stored.
  await phone.type('请输入您的问题', '钢'.repeat(500))
  await phone.tap('发送')
  await phone.isTold('消息长度太长')
  await phone.tap('如何切换企业？')
  await phone.tap('发送')
  await phone.page.reload()
  // A list demands exactly one message of the user's own, so the refused text would be noticed if
  // it came back after the reload.
  await expect(phone.screen.locator('.own')).toHaveText(['如何切换企业？'])
})

test('the guide shows at the first launch only, and never holds a user up', async ({ phoneOf }) => {
  const phone = await phoneOf(undefined, '/pages/index/startup')
  await phone.isAt('/pages/index/guide')
  await phone.tap('跳过')
  await phone.isAt(HOME)
  // The second launch in the same browser skips the guide, since the first one has been
  // remembered.
  await phone.page.goto('/pages/index/startup')
  await phone.isAt(HOME)

  // Without its configuration the guide has nothing to show and has to pass the user on to the
  // home page.
  await answer(phone, /getAppGuideConfig/, { code: 404 })
  await phone.page.goto('/pages/index/guide')
  await phone.isAt(HOME)
})

test('the older home page leads to an unfinished order', async ({ phoneOf }) => {
  const phone = await phoneOf(PEOPLE.trader, '/pages/index/index')
  await phone.sees('新手指南', '常用应用', '未完成销售单')
  await phone.screen.locator('.badge-row').first().tap()
  await phone.isAt('/pages/purchase/purchase-detail/purchase-detail')
})

test('an update is downloaded only from the address that the service announces', async ({
  phoneOf,
}) => {
  const userAgent = 'Mozilla/5.0 (Linux; Android 14) Chrome/120.0 Mobile'
  const phone = await phoneOf(undefined, '/pages/my/edition/edition', { userAgent })
  await phone.sees('已经是最新版本了')
  // The address in the query is the very one that is accepted below. Here it is refused because
  // the service has not announced it.
  await phone.page.goto(`/pages/upgrade/upgrade?url=${PACKAGE}`)
  await phone.tap('立即下载更新')
  await phone.isTold('更新地址无效')

  await answer(phone, /getAppVersion/, {
    code: 200,
    data: { forceUpdate: true, downloadUrl: PACKAGE },
  })
  // The package lies on another origin, so a script in the page may read it only if the reply
  // carries this header.
  const headers = { 'access-control-allow-origin': '*' }
  await phone.page.route(PACKAGE, (route) => route.fulfill({ headers, body: 'package' }))
  // The forced update takes the user from the start page to the upgrade page without a tap.
  await phone.page.goto('/')
  await phone.isAt('/pages/upgrade/upgrade')
  expect(String(await downloadBy(phone, '立即下载更新'))).toBe('package')
  // The button has changed its text after the download, and tapping it yields the same file again.
  expect(String(await downloadBy(phone, '下载完成，立即安装'))).toBe('package')
})
