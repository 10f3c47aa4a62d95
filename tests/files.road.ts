import { DEMO_FILES } from '@server/service/core/demo-files'
import { expect, PEOPLE, test } from './support/road'

const address = (route: string, query: Record<string, string>) =>
  `${route}?${new URLSearchParams(query)}`

test('a foreign page is shown in a frame that it cannot leave', async ({ phoneOf }) => {
  const phone = await phoneOf()
  const url = 'https://terms.test/read?part=1&lang=zh'
  const escape = `try { top.location = '/caught' } catch { document.write('held') }`
  const body = `<title>other</title><button onclick="${escape}">leave</button>`
  await phone.page.route(url, (route) => route.fulfill({ contentType: 'text/html', body }))

  await phone.page.goto(address('/pages/common/webview/index', { title: '用户协议', url }))
  const frame = phone.screen.frameLocator('iframe')
  await frame.getByText('leave').tap()
  await expect(frame.getByText('held')).toBeVisible()
  await phone.sees('用户协议')
  // The browser reports the attempt that it stopped.
  phone.errors.length = 0
})

test('the viewers say so when they cannot show what they are given', async ({ phoneOf }) => {
  const phone = await phoneOf(PEOPLE.trader)
  const script = 'javascript:alert(1)'
  const cases = [
    ['/pages/webview/webview', { openUrl: script }, '无法打开该地址'],
    ['/pages/pdfshow/pdfshow', { pdf: script }, '无法打开该地址'],
    ['/pages/pdfshow/pdfshow', { pdf: DEMO_FILES.voucher }, '文件无法打开'],
    ['/pages/video/video', { videoUrl: '/files/gone.mp4' }, '视频无法播放'],
  ] as const
  for (const [route, query, text] of cases) {
    await phone.page.goto(address(route, query))
    await phone.sees(text)
  }
})

test('the way back closes a framed page, however far the user went in it', async ({ phoneOf }) => {
  const phone = await phoneOf(undefined, '/pages/login/login')
  await phone.page.route('**/singlepage/*', (route) =>
    route.fulfill({
      contentType: 'text/html',
      body: route.request().url().endsWith('/next') ? 'the end' : '<a href="next">read on</a>',
    }),
  )

  await phone.tap('《用户协议》')
  const frame = phone.screen.frameLocator('iframe')
  await frame.getByText('read on').tap()
  await expect(frame.getByText('the end')).toBeVisible()
  await phone.back()
  await phone.isAt('/pages/login/login')
})
