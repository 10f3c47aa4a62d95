/*
 * One work order passes between a trader who writes it, a manager who answers and closes it, and a
 * director who adds a note through the API. The trader's part exercises the rich text editor, and
 * the manager's page then shows whether the formatting arrived. The note carries markup that would
 * set `window.ran` if the page ran it, and this is read at the very end, after everything has been
 * displayed.
 */
import type { Phone } from './support/phone'
import { expect, PEOPLE, test } from './support/road'
import { SAMPLES } from './support/samples'
import { openFromWorkbench, sheetCloses, tapAndConfirm } from './support/steps'

/**
 * Two ways to run a script, an image that fails to load and a script element, followed by plain
 * text that should still be readable.
 */
const HOSTILE = `<img src="/none.png" onerror="window.ran = true"><script>window.ran = true</script>已核对`

const tool = (phone: Phone, name: string) => phone.screen.getByRole('button', { name })

/**
 * Waits for the drawer to close, as the next step works on the page beneath it.
 */
async function tickAcceptor(phone: Phone, opener: string, name: string) {
  await phone.tap(opener)
  const drawer = phone.screen.locator('.side-drawer')
  await phone.tap(name, drawer)
  await phone.tap('确认选择', drawer)
  await sheetCloses(phone)
}

test('a work order is written, assigned, answered and closed', async ({ phoneOf, server }) => {
  test.slow()
  const [trader, manager] = await Promise.all([phoneOf(PEOPLE.trader), phoneOf(PEOPLE.manager)])
  await openFromWorkbench(trader, '工单管理')
  await trader.tap('新建')
  await trader.type('请输入标题', '磅单数字看不清')
  await trader.tap('紧急')
  await trader.tap('指定受理人')
  // Assigning was chosen but nobody picked, so creation is refused; the title stays for the second
  // try.
  await tool(trader, '创建工单').tap()
  await trader.isTold('请选择受理人')
  await tickAcceptor(trader, '请选择受理人', '李敏')

  const editor = trader.screen.locator('[contenteditable]')
  await editor.tap()
  // As an input method leaves the first line in Safari.
  await editor.evaluate((area) => {
    // Leaves a bare text node without a block around it, with the caret after its third and last
    // character. Centring must cope with such a line.
    area.textContent = '第三行'
    getSelection()!.collapse(area.firstChild, 3)
    area.dispatchEvent(new CompositionEvent('compositionend'))
  })
  await tool(trader, '加粗').tap()
  // Bold must be on before typing starts, or 净重 would be written plain.
  await expect(tool(trader, '加粗')).toHaveAttribute('aria-pressed', 'true')
  await trader.page.keyboard.type('净重')
  await tool(trader, '居中').tap()
  // Bold goes off before the next line, so 净重 is the one bold piece in the description.
  await tool(trader, '加粗').tap()
  await trader.page.keyboard.press('Enter')
  await trader.page.keyboard.type('毛重')
  await trader.choose(tool(trader, '插入图片'), SAMPLES.picture)
  await expect(trader.screen.getByAltText('图像')).toBeVisible()
  // Undo takes back the picture alone and leaves the typed 毛重; redo restores the picture for the
  // order that is created.
  await tool(trader, '撤销').tap()
  await expect(trader.screen.getByAltText('图像')).toBeHidden()
  await expect(editor).toContainText('毛重')
  await tool(trader, '重做').tap()
  await tool(trader, '创建工单').tap()
  await expect(trader.card('磅单数字看不清')).toContainText('处理中')

  await openFromWorkbench(manager, '工单管理')
  await manager.card('磅单数字看不清').tap()
  const description = manager.screen.locator('.reply:not(.own)').first()
  await expect(description.locator('b')).toHaveText('净重')
  await expect(description.getByText('第三行')).toHaveCSS('text-align', 'center')
  await description.getByAltText('图像').tap()
  await expect(manager.page.locator('.van-image-preview')).toBeVisible()
  // Going back closes the preview and leaves the work order open beneath it.
  await manager.page.goBack()
  await sheetCloses(manager)

  const id = new URL(manager.page.url()).searchParams.get('id')
  const token = await server.tokenOf(PEOPLE.director)
  // Posted past the editor, so the markup reaches the service just as it is written here.
  await server.call(
    'post',
    '/steel/steel/workorder/relayWorkorder',
    { id, content: HOSTILE },
    token,
  )
  await tickAcceptor(manager, '指派', '王建国')
  await manager.sees(/李敏 指派给 王建国/, '已核对')

  await manager.tap('回复工单')
  await manager.screen.locator('[contenteditable]').tap()
  await manager.page.keyboard.type('净重32.18吨')
  await manager.whileOffline(async () => {
    await manager.tap('回复工单')
    await manager.isTold(/网络/)
  })
  // The answer typed before the connection failed is sent again without retyping.
  await manager.tap('回复工单')
  await expect(manager.screen.locator('.reply.own')).toContainText('净重32.18吨')
  await sheetCloses(manager)

  await tapAndConfirm(manager, '关闭工单')
  await manager.tap('展开')
  // The log runs from newest to oldest: closed, assigned twice, created. The `s` flag lets the
  // pattern span its lines.
  await manager.sees('已关闭', /关闭了工单.*指派给.*指派给.*新建工单/s)
  await expect(tool(manager, '回复工单')).toHaveCount(0)
  expect(await manager.page.evaluate('window.ran')).toBeUndefined()
})
