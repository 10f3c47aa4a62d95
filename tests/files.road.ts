/*
 * Uploads attachments to a contract and checks the pages that show files and foreign addresses.
 * The upload tests start from a draft whose form is emptied of its attachment first, and the later
 * tile counts rely on that empty start. Two of them also kill and restart the server midway, so
 * their steps cannot change places. The remaining tests open a viewer or a frame and read what the
 * user is shown there.
 */
import { CONTRACTS } from '@server/service/contracts/seed'
import { DEMO_FILES } from '@server/service/core/demo-files'
import { openContract } from './support/deal/contract'
import type { Phone } from './support/phone'
import { expect, PEOPLE, test } from './support/road'
import { SAMPLES, type Sample } from './support/samples'
import { chooseAction, sheetCloses } from './support/steps'

/**
 * URLSearchParams escapes the values, so an address inside the query keeps its own `?` and `&`.
 * For `read?part=1&lang=zh` the page gets one `url` value, and `lang` does not become a parameter
 * of the outer address.
 */
const address = (route: string, query: Record<string, string>) =>
  `${route}?${new URLSearchParams(query)}`

const MEGABYTE = 1024 * 1024

/**
 * Builds a new buffer and leaves the shared sample as it was. The sample's own bytes stay in
 * front, so the file still begins the way its format demands, with 2 MB of zeros behind it.
 */
const heavy = (sample: Sample) => ({
  ...sample,
  buffer: Buffer.concat([sample.buffer, Buffer.alloc(2 * MEGABYTE)]),
})

/** Opens its form, and takes out the file that it comes with. */
async function editDraftContract(phone: Phone) {
  await openContract(phone, CONTRACTS.draft)
  await chooseAction(phone, '操作', '修改')
  await phone.screen.getByLabel('删除文件').tap()
}

/**
 * All files of one call go into a single choice. The wait for the sheet at the end matters when
 * calls follow each other, since the next one has to open the sheet again.
 */
async function add(phone: Phone, row: RegExp, ...files: Sample[]) {
  await phone.screen.getByLabel('添加附件').tap()
  await phone.choose(phone.screen.getByRole('button', { name: row }), ...files)
  await sheetCloses(phone)
}

test('a picture, a PDF and a video outlast a crash and open in their viewers', async ({
  phoneOf,
  server,
}) => {
  // Triples the time limit, because a server restart and a video played to its end take longer
  // than usual.
  test.slow()
  const phone = await phoneOf(PEOPLE.trader)
  const { screen, page } = phone
  await editDraftContract(phone)
  await add(phone, /^上传图片/, SAMPLES.picture)
  await add(phone, /^上传视频/, SAMPLES.video)
  await add(phone, /^选择文件/, SAMPLES.pdf)
  await expect(screen.locator('.file-tile')).toHaveCount(3)
  await phone.tap('保存提交')
  await phone.isAt('/pages/contract/contract-detail/sales-detail')

  // What the process held only in memory is lost here, so the viewers below can open nothing but
  // what was really stored.
  await server.kill()
  await server.start()
  // Routing turns the browser's cache off, so the files have to come from the server.
  await page.route('**/files/*', (route) => route.continue())
  await page.reload()

  await screen.getByLabel('查看PDF').tap()
  await expect(screen.getByAltText('1 / 2')).toBeVisible()
  await phone.back()

  await screen.getByLabel('播放视频').tap()
  // `ended` turns true only when playback reaches the end, which a video that merely loads would
  // not do.
  await expect(screen.locator('video')).toHaveJSProperty('ended', true)
  await phone.back()

  await screen.getByLabel('查看图片').tap()
  const preview = page.locator('.van-image-preview')
  // An image has a natural width of 0 until it is decoded, so 600 shows that the picture itself
  // arrived.
  await expect(preview.locator('img')).toHaveJSProperty('naturalWidth', 600)
  await page.goBack()
  await expect(preview).toBeHidden()
  await phone.isAt('/pages/contract/contract-detail/sales-detail')
})

test('a form waits for its uploads, and a failed one leaves the others alone', async ({
  phoneOf,
  server,
}) => {
  test.slow()
  const phone = await phoneOf(PEOPLE.trader)
  const tiles = phone.screen.locator('.file-tile')
  await editDraftContract(phone)

  // Every other field stays as in the picture, so only the content can tell the two files apart.
  const disguised = { ...SAMPLES.picture, buffer: Buffer.from('<script>alert(1)</script>') }
  // The wait for the message starts together with the upload, as the message might be gone by the
  // time the sheet has closed.
  await Promise.all([
    add(phone, /^上传图片/, disguised, SAMPLES.picture),
    phone.isTold('不支持该文件格式'),
  ])
  await expect(tiles).toHaveCount(1)

  const network = await phone.page.context().newCDPSession(phone.page)
  await network.send('Network.enable')
  // The upload speed is in bytes per second: 1048576 / 32 is 32768, so the 2 MB of padding need
  // over a minute. That leaves time to try saving and to kill the server during the upload. A
  // throughput of -1 means no limit.
  await network.send('Network.emulateNetworkConditions', {
    offline: false,
    latency: 0,
    downloadThroughput: -1,
    uploadThroughput: MEGABYTE / 32,
  })
  await add(phone, /^选择文件/, heavy(SAMPLES.pdf))
  // Matches 1% to 99% but neither 0% nor 100%, so the upload is under way and unfinished when the
  // save is tried.
  await expect(phone.screen.getByRole('progressbar')).toContainText(/[1-9]\d?%/)
  await phone.tap('保存提交')
  await phone.isTold('文件上传中，请稍候')

  await server.kill()
  await expect(phone.page.getByText('上传中断，请重新上传')).toBeVisible()
  // The app has a question of its own there, which must not take the place of this one.
  await phone.whileOffline(async () => {
    await phone.setHidden(true)
    await phone.setHidden(false)
  })
  await server.start()
  // Lifts the speed limit, or the second upload would take over a minute again.
  await network.send('Network.disable')
  await phone.tap('重新上传')
  // One tile is the picture from the first choice, the other the PDF that was sent again.
  await expect(tiles).toHaveCount(2)
  await phone.tap('保存提交')
  await phone.isAt('/pages/contract/contract-detail/sales-detail')
  await expect(tiles).toHaveCount(2)
})

test('a heavy photo is stored as a light one', async ({ phoneOf }) => {
  const phone = await phoneOf(PEOPLE.trader)
  // Listening starts before the upload and is awaited after it, so a quick response cannot slip
  // by.
  const stored = phone.page.waitForResponse('**/cloud/upload')
  await editDraftContract(phone)
  await add(phone, /^上传图片/, heavy(SAMPLES.picture))
  const { fileID } = await (await stored).json()
  const photo = await (await phone.page.request.get(fileID)).body()
  expect(fileID).toMatch(/\.jpg$/)
  // More than 2 MB went in and less than 256 KB may come out, while the width checked below is
  // still 600.
  expect(photo.length).toBeLessThan(MEGABYTE / 4)
  await expect(phone.screen.locator('.photo')).toHaveJSProperty('naturalWidth', 600)
})

test('a foreign page is shown in a frame that it cannot leave', async ({ phoneOf }) => {
  const phone = await phoneOf()
  const url = 'https://terms.test/read?part=1&lang=zh'
  // The page writes `held` only if the assignment to `top.location` throws, so that word proves
  // the browser blocked it. A real tap is used because a user gesture can otherwise entitle a
  // frame to move the top window.
  const escape = `try { top.location = '/caught' } catch { document.write('held') }`
  const body = `<title>other</title><button onclick="${escape}">leave</button>`
  await phone.page.route(url, (route) => route.fulfill({ contentType: 'text/html', body }))

  await phone.page.goto(address('/pages/common/webview/index', { title: '用户协议', url }))
  const frame = phone.screen.frameLocator('iframe')
  await frame.getByText('leave').tap()
  await expect(frame.getByText('held')).toBeVisible()
  // The heading comes from the `title` in the query, not from the framed page, which calls itself
  // `other`.
  await phone.sees('用户协议')
  // The browser reports the attempt that it stopped.
  phone.errors.length = 0
})

test('the viewers say so when they cannot show what they are given', async ({ phoneOf }) => {
  const phone = await phoneOf(PEOPLE.trader)
  const script = 'javascript:alert(1)'
  // Each row holds a route, its query and the expected message. The script address and the bare
  // `1` are turned down as addresses, whereas the voucher gets past that check and fails only when
  // it is opened as a PDF.
  const cases = [
    ['/pages/webview/webview', { openUrl: script }, '无法打开该地址'],
    ['/pages/webview/webview', { url: '1', orderId: '7' }, '无法打开该地址'],
    // So it stands there after a reload, which loses an address that was handed over.
    ['/pages/webview/webview', { title: '确认签收' }, '请返回后重新打开'],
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
  // The link is relative, so `next` also falls under `/singlepage/` and is answered by this same
  // route, with the text `the end`.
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
  // Following the link added a history entry inside the frame. A single step back must still land
  // on the login, not on the frame's first page.
  await phone.back()
  await phone.isAt('/pages/login/login')
})
