/*
 * Tests shipping notices through the service's own routes, from the typed form to the text of the
 * finished PDF. One demo service is shared by all the tests, so changes that a test makes to
 * firms, contracts or projects stay for those after it. Most tests build a form from the rebar
 * plan, add it, and drive its approval through the handle that `add` returns.
 */
import { getDocument } from 'pdfjs-dist/legacy/build/pdf.mjs'
import { expect, test } from 'vitest'
import { APPROVAL } from '@common/approval'
import { PURCHASE_ORDER } from '@common/purchase-order'
import { noticeLines, SHIPPING_NOTICE } from '@common/shipping-notice'
import { firms } from '../account/people'
import { approvalOf } from '../approvals/demo'
import { demoContract } from '../contracts/demo'
import { contracts } from '../contracts/records'
import { CONTRACTS } from '../contracts/seed'
import type { HostedDocument } from '../core/hosted'
import { pdfDocument } from '../core/pdf'
import { PARTNERS } from '../partners/seed'
import { demoPlan, demoProject } from '../plans/demo'
import { PLANS, SITES } from '../plans/seed'
import { demoOrder } from '../purchase/demo'
import { ORDER_PATH, purchaseOrders } from '../purchase/records'
import { testService } from '../testing'
import { noticeForm } from './demo'
import { NOTICE_PATH as PATH } from './records'

const { demo, dispatch, trader, manager, supplierTrader } = await testService()

/**
 * The line changes go onto every line of the notice, not just the first: the plan has two lines,
 * so a typed 10.004 gives a total of 20.008.
 */
const form = (lineChanges?: object) => noticeForm(demo, demoPlan(trader, PLANS.rebar), lineChanges)

/**
 * Besides the approval steps, the handle has `read`, which fetches anew each time because
 * approvals and edits elsewhere change what a notice shows.
 */
async function add(body: object) {
  const { id } = await trader.post(PATH, body)
  return {
    id,
    read: () => trader.get(`${PATH}/${id}`),
    ...approvalOf(demo, APPROVAL.shippingNotice, id),
  }
}

/** The text of each page, as a reader finds it. */
async function pagesOf({ content }: HostedDocument) {
  // The path is relative to the working directory, so the tests must run from the folder that
  // holds node_modules. pdf.js needs these maps to turn the codes of predefined Chinese encodings
  // into text.
  const cMapUrl = 'node_modules/pdfjs-dist/cmaps/'
  // pdf.js takes bytes, while the content of a hosted document is a string.
  const pdf = await getDocument({ data: new TextEncoder().encode(content), cMapUrl, verbosity: 0 })
    .promise
  // pdf.js counts pages from 1, hence at + 1.
  const pages = Array.from({ length: pdf.numPages }, async (_, at) => {
    const { items } = await (await pdf.getPage(at + 1)).getTextContent()
    // Items that only mark structure have no `str` and count as empty. The line ends are kept
    // because the tests below tell lines apart by them.
    return items.map((item) => ('str' in item ? item.str + (item.hasEOL ? '\n' : '') : '')).join('')
  })
  return Promise.all(pages)
}

test("names, goods, total and state are the service's, and no selling price is kept", async () => {
  const typed = form({ preWeight: '10.004', goodsCate: '废钢' })
  // The forged name, status and address must all be ignored: the answer below has the partner's
  // own name, a draft status and no address.
  const { id, read } = await add({ ...typed, toEntName: '别家', status: 3, viewUrl: '/x.pdf' })
  const notice = await read()
  expect(notice).toMatchObject({
    toEntName: PARTNERS.settledSupplier,
    totalWeight: 20.008,
    status: SHIPPING_NOTICE.draft,
    viewUrl: null,
  })
  expect(noticeLines(notice.itemContent)[0]).toMatchObject({
    goodsCate: '螺纹钢',
    preWeight: 10.004,
    projectAddress: '上海市浦东新区',
  })
  // itemContent is one text holding all lines, so this rules the price out of every line at once.
  expect(notice.itemContent).not.toContain('unitPrice')
  expect(await trader.get(`${PATH}/list?searchValue=${id}`)).toMatchObject([{ id }])
})

// In each row the first object changes the notice itself, the second changes each of its lines,
// and the text is part of the expected refusal.
test.each([
  [
    { contractId: demoContract(trader, CONTRACTS.purchaseApproved).id },
    {},
    '该合同不属于所选供货单位',
  ],
  [{ fromLeaderId: supplierTrader.call.user.id }, {}, '请重新选择收货单位的人员'],
  [{ itemContent: 'x' }, {}, '采购计划已变更'],
  [{}, { id: null }, '采购计划已变更'],
  [{}, { preWeight: -1 }, '计划数量不能小于0'],
  [{}, { goodsSteelmills: [] }, '请选择品牌/产地'],
])('a notice with %j and lines with %j is refused', async (changes, lineChanges, text) => {
  // The changes are spread last so that they replace what the form worked out, such as its
  // itemContent.
  await expect(add({ ...form(lineChanges), ...changes })).rejects.toThrow(text)
})

// The same delete is tried twice. It is refused during the approval, and goes through after the
// rejection, which puts the status back among those noticeFlow allows.
test('a notice is deleted only while no approval stands on it', async () => {
  const notice = await add(form())
  await notice.submit(manager)
  await expect(trader.del(`${PATH}/${notice.id}`)).rejects.toThrow('不能删除')
  await notice.reject()
  await trader.del(`${PATH}/${notice.id}`)
  await expect(notice.read()).rejects.toThrow('已被删除')
})

test('until it is submitted, a notice follows its plan and its contract, and keeps what was typed', async () => {
  const notice = await add(form({ preWeight: 10, goodsSteelmills: ['北辰钢铁'] }))
  const site = demoProject(trader, SITES.homes)
  const contract = demoContract(trader, CONTRACTS.confirmed)
  // Changes three sources at once: the firm's name, the project's receiver and the contract's
  // code. The firm is named after the receiver, so `shown` can tell that both come from the same
  // moment.
  async function correct(receivePerson: string, contractCode: string) {
    firms.update(trader.call, { id: trader.call.firmId }, { entName: `${receivePerson}钢铁` })
    await trader.put('/steel/purchase/project', { ...site, receivePerson })
    contracts.update(trader.call, contract, { contractCode })
  }
  const shown = async () => {
    const { contractCode, itemContent, fromEntName } = await notice.read()
    expect(fromEntName).toBe(`${noticeLines(itemContent)[0].receivePerson}钢铁`)
    const [{ receivePerson, preWeight, goodsSteelmills }] = noticeLines(itemContent)
    return [contractCode, receivePerson, preWeight, goodsSteelmills?.join()]
  }

  await correct('白杨', 'CG-1')
  expect(await shown()).toEqual(['CG-1', '白杨', 10, '北辰钢铁'])
  // The list route does not refresh copies as a single read does, so the new code must have been
  // stored with the notice for this to find and show it.
  const [found] = await trader.get(`${PATH}/list?searchValue=CG-1`)
  expect(found).toMatchObject({ id: notice.id, contractCode: 'CG-1' })
  await notice.submit()
  // Under approval the notice keeps CG-1 and 白杨. The rejection below reopens it, and it then shows
  // CG-2 and 柳青, while the typed weight and brand stay throughout.
  await correct('柳青', 'CG-2')
  expect(await shown()).toEqual(['CG-1', '白杨', 10, '北辰钢铁'])
  await notice.reject()
  expect(await shown()).toEqual(['CG-2', '柳青', 10, '北辰钢铁'])
})

// Two notices share one contract, one a draft and one already under approval when the contract is
// dropped, so that both checks of the contract are met.
test('no notice goes out under a contract that was dropped', async () => {
  const { id } = await demoOrder(demo, PURCHASE_ORDER.awaitsContract)
  await trader.post(`${ORDER_PATH}/gentLetsign`, { id })
  const { sellerId: toEntId, purchaseContractId: contractId } = purchaseOrders.get(trader.call, id)
  const [draft, submitted] = [
    await add({ ...form(), toEntId, contractId }),
    await add({ ...form(), toEntId, contractId }),
  ]
  await submitted.submit(manager)

  // Reopening the order and deleting its line is what makes the contract void. The order is read
  // again in between to get the line's id.
  await trader.post(`${ORDER_PATH}/edit`, { id, status: PURCHASE_ORDER.reopened })
  const order = await trader.get(`${ORDER_PATH}/${id}`)
  await trader.del(`/steel/steel/goodsitem/${order.itemList[0].id}`)
  await expect(draft.submit(manager)).rejects.toThrow('已作废')
  // The first consent does not yet complete the approval, so the contract is not looked at. The
  // second would, and onApproved refuses it. A rejection must still be possible afterwards, or the
  // notice would be stuck.
  await submitted.adopt()
  await expect(submitted.adopt()).rejects.toThrow('已作废')
  await submitted.reject()
})

test('an approved notice has a document at its own address, on as many pages as it needs', async () => {
  // Twenty-five brands make each goods row tall, and forty lines of remarks follow, so the table
  // and the remarks both have to run on to further pages.
  const long = { goodsSteelmills: Array(25).fill('北辰钢铁') }
  const notice = await add({ ...form(long), remark: `${'请随车附质保书。\n'.repeat(40)}以上完毕` })
  await notice.approve()
  const { viewUrl } = await notice.read()
  const fetch = async (url: string) =>
    (await dispatch({ method: 'GET', url })) as { code: number; data: HostedDocument }

  const pages = await pagesOf((await fetch(viewUrl)).data)
  expect(pages[0]).toMatch(/钢材发货通知单.*螺纹钢.*120\.000.*环湖西二路/s)
  // The second page repeats the notice's number and the table's head before the second row. Its
  // total covers both pages: 120.000 + 45.500 = 165.500.
  expect(pages[1]).toMatch(new RegExp(`^发货单号：${notice.id}\n序号.*45\\.500.*165\\.500`, 's'))
  const last = `第${pages.length}页，共${pages.length}页`
  // Without the m flag, $ is the end of the page's text, so the page count must be the last thing
  // on it.
  expect(pages.at(-1)).toMatch(new RegExp(`以上完毕.*负责人：李敏.*${last}$`, 's'))
  expect((await fetch(viewUrl.replace('.pdf', 'x.pdf'))).code).not.toBe(200)
})

test('a document has any character, and no line of it begins with a closing mark', async () => {
  const line = '钢'.repeat(36)
  // Some of these characters, such as 𠮷 and 👍🏻, take more than one UTF-16 unit, so code that walks
  // the string unit by unit would tear them apart.
  const goods = '𠮷田👍🏻收25m²✓Φ20—δ12、2⅞、1/2″'
  const content = pdfDocument('通知', [goods, `${line}（一）。`, `${line}钢。`])
  const [page] = await pagesOf({ type: 'application/pdf', content })
  // Both long lines break after 36 characters. In the second, 。 comes down together with the 钢
  // before it and so does not begin the line.
  expect(page.split('\n')).toEqual(['通知', goods, line, '（一）。', line, '钢。'])
  // A print server's Chinese font may lack what stands there in the font of symbols.
  expect(content).toContain('/Symbol 13 Tf <46> Tj')
  expect(content).toContain('/Symbol 13 Tf <b2> Tj')
})
