/*
 * Runs the core's routes, flows, drafts and lists on a small area of notes, mostly through whole
 * calls. `createDispatcher` serves the routes below, and `as` turns each phone number into an
 * actor whose refused calls throw, except through `send`. The tests share one service, with its
 * store and frames, yet expect exact totals, so notes of one test must not be left for the next.
 */
import { afterEach, describe, expect, test, vi } from 'vitest'
import { z } from 'zod'
import { PEOPLE } from '../account/seed'
import { testService } from '../testing'
import { createDemo } from './demo'
import { createDispatcher } from './dispatch'
import { defineDrafts } from './drafts'
import { field, parse } from './fields'
import { defineFlow } from './flow'
import { FirmKind } from './kind'
import { refuse } from './reply'
import { resource } from './resource'
import { createRouter, get, post } from './route'

/** A small area of its own, built as the real ones are: notes that one firm sends another. */
const noteFields = z.object({ title: field.text, price: field.amount })
type Note = z.output<typeof noteFields> & { status: number }

const notes = new FirmKind<Note>('note', { label: '便笺', search: (note) => [note.title] })
const drafts = defineDrafts<string>('note')
/**
 * A note starts at 0, `send` brings it to 1 and `accept` to 2. Without `by`, `remove` is open to
 * the whole owning firm, so a manager can delete a trader's note while it is at 0.
 */
const flow = defineFlow(notes, {
  remove: { from: [0] },
  send: { from: [0], to: 1, by: 'handler' },
  accept: { from: [1], to: 2, by: 'otherFirm' },
})

const service = await testService()
const otherFirmId = service.supplierTrader.call.firmId

const routes = [
  ...resource('/note', notes, {
    list: { contain: ['title'], equal: ['price'] },
    getVisible: (note) => note,
    add: (call) => ({ ...parse(noteFields, call.body), status: 0 }),
    update: (_, call) => parse(noteFields, call.body),
    remove: (note, call) => flow.check(call, note, 'remove'),
  }),
  post('/note/:id/:step', (call) => {
    // Comes before the step is checked, so that a refused step has a frame to drop: the dispatcher
    // passes frames on only once the call has succeeded.
    call.notify(call.user.id, { step: call.path.step })
    const note = notes.visible(call, call.path.id)
    return flow.move(call, note, call.path.step as 'send' | 'accept', { otherFirmId }).status
  }),
  post('/draft', (call) => drafts.prepare(call, '草稿内容')),
  post('/draft/:uuid', (call) => {
    // Taken before the input is judged, so a refusal below has to bring the draft back by undoing
    // the transaction.
    const content = drafts.take(call, call.path.uuid)
    return call.input.valid ? content : refuse('填写有误')
  }),
]

const context = { ...service.context, areas: [{ name: 'notes', routes }] }
const dispatch = createDispatcher(context)
const { as } = createDemo(context, dispatch)
const [trader, manager, supplier] = [PEOPLE.trader, PEOPLE.manager, PEOPLE.supplierTrader].map(
  (phone) => as(phone),
)

const addNote = async (fields = {}, author = trader): Promise<number> =>
  (await author.post('/note', fields)).id

afterEach(() => void vi.useRealTimers())

describe('calls', () => {
  test('a fixed path wins over a value, and two routes cannot share a path', () => {
    // The value route comes first, so order alone would pick it for `/a/list`. An encoded slash
    // stays within its segment, and `:id` and `:no` clash whatever their names.
    const find = createRouter([get('/a/:id', () => {}), get('/a/list', () => {})])
    expect(find('GET', '/a/list')?.route.path).toBe('/a/list')
    expect(find('GET', '/a/x%2Fy')?.path).toEqual({ id: 'x/y' })
    expect(find('POST', '/a/1')).toBeUndefined()
    expect(() => createRouter([get('/a/:id', () => {}), get('/a/:no', () => {})])).toThrow()
  })

  test('business asks for a login, a certified person and a company of their own', async () => {
    const url = '/note/list'
    // In order: no token, an unknown one, an uncertified person, and a trader at a firm not
    // theirs. `admit` checks certification before the company, which decides what the newcomer
    // hears.
    expect([
      await dispatch({ url }),
      await dispatch({ url, header: { authorization: 'Bearer dead' } }),
      await as(PEOPLE.newcomer).send('get', url),
      await as(PEOPLE.trader, otherFirmId).send('get', url),
    ]).toMatchObject([
      { code: 401 },
      { code: 401 },
      { code: 403, msg: '请先完成个人实名认证' },
      { code: 403, msg: '请先选择企业' },
    ])
  })

  test('only the editable fields are taken, in their types', async () => {
    // `noteFields` names neither `status` nor `firmId`, so `parse` drops them, and the handler's 0
    // and the caller's firm stand.
    const id = await addNote({ title: ' 螺纹钢 ', price: '12.5', status: 2, firmId: otherFirmId })
    const { firmId } = trader.call
    expect(await trader.get(`/note/${id}`)).toMatchObject({
      title: '螺纹钢',
      price: 12.5,
      status: 0,
      firmId,
    })
    await expect(addNote({ price: 'many' })).rejects.toThrow('价格须为数字')
    await expect(addNote({ title: '长'.repeat(501) })).rejects.toThrow('标题不能超过500个字')
  })

  test("another firm's record looks as if it did not exist", async () => {
    const id = await addNote()
    await expect(supplier.get(`/note/${id}`)).rejects.toThrow('便笺不存在')
    await expect(supplier.put('/note', { id })).rejects.toThrow('便笺不存在')
    await expect(supplier.del(`/note/${id}`)).rejects.toThrow('便笺不存在')
  })

  test("a colleague's deletion is told to their firm alone", async () => {
    const id = await addNote()
    await manager.del(`/note/${id}`)
    await expect(trader.get(`/note/${id}`)).rejects.toThrow('便笺已被删除')
    await expect(trader.put('/note', { id })).rejects.toThrow('便笺已被删除')
    await expect(supplier.get(`/note/${id}`)).rejects.toThrow('便笺不存在或无权查看')
  })

  test('a refusal takes back what the call had written, and the frames it meant to send', async () => {
    const [fresh, sent] = [await addNote(), await addNote()]
    await trader.post(`/note/${sent}/send`)
    await expect(trader.post(`/note/${sent}/send`)).rejects.toThrow()
    // `sent` is refused at state 1, which rolls back the whole call, so the list still holds both
    // notes. Of the two sends, only the first leaves a frame.
    await expect(trader.del(`/note/${fresh},${sent}`)).rejects.toThrow()
    expect(await trader.get('/note/list')).toHaveLength(2)
    expect(service.frames).toHaveLength(1)
  })
})

describe('lists', () => {
  async function addThreeDays() {
    // The times lie on the edges of days: a range that ends on 2024-03-02 must take in 23:59:59
    // and leave out the midnight after it.
    const days = [
      ['2024-03-01 00:00:00', 'HRB400', 30, trader],
      ['2024-03-02 23:59:59', '100%', 9, manager],
      ['2024-03-03 00:00:00', 'Q235（B）', 100, trader],
    ] as const
    for (const [time, title, price, author] of days) {
      vi.setSystemTime(time)
      const id = await addNote({ title, price }, author)
      if (title.startsWith('Q')) await author.post(`/note/${id}/send`)
    }
    // The same title in another firm: were it counted, `searchName=hrb` would find two.
    await addNote({ title: 'HRB400' }, supplier)
  }

  // Newest first, as expected unless a sortable column is named. With pages of 2, HRB400 falls on
  // page 2 while the total stays 3. An empty, `null` or `undefined` filter is no filter, but
  // `status=x` matches nothing. `%25` arrives as `%`, which must not act as a wildcard for every
  // title.
  const ALL = ['Q235（B）', '100%', 'HRB400']
  test.each([
    ['status=null&searchName=&sysUserId=undefined&pageNum=-1&pageSize=x', ALL, 3],
    ['pageSize=2&pageNum=2', ['HRB400'], 3],
    ['pageSize=2&pageNum=3', [], 3],
    ['status=0', ['100%', 'HRB400'], 2],
    ['status=x', [], 0],
    [`sysUserId=${manager.call.user.id}`, ['100%'], 1],
    ['searchName=hrb', ['HRB400'], 1],
    ['searchName=%25', ['100%'], 1],
    ['searchName=２３５(b)', ['Q235（B）'], 1],
    ['title=q2&price=100', ['Q235（B）'], 1],
    ['params[beginTime]=2024-03-01&params[endTime]=2024-03-02', ['100%', 'HRB400'], 2],
    ['params[timeBegin]=2024-03-03', ['Q235（B）'], 1],
    ['orderByColumn=createTime&isAsc=asc', [...ALL].reverse(), 3],
    ['orderByColumn=title;DROP&isAsc=desc', ALL, 3],
  ])('%s', async (query, titles, total) => {
    await addThreeDays()
    const reply = await trader.send('get', `/note/list?${query}`)
    expect([reply.rows.map((note: Note) => note.title), reply.total]).toEqual([titles, total])
  })
})

test('a step of a flow is open to its actor alone, and only from its states', async () => {
  const id = await addNote()
  await expect(manager.post(`/note/${id}/send`)).rejects.toThrow('仅经办人')
  expect(await trader.post(`/note/${id}/send`)).toBe(1)
  // The state is already 1, so it is the actor that fails here. In the last call the actor is
  // right and state 2 fails.
  await expect(trader.post(`/note/${id}/accept`)).rejects.toThrow('无权执行')
  expect(await supplier.post(`/note/${id}/accept`)).toBe(2)
  await expect(supplier.post(`/note/${id}/accept`)).rejects.toThrow('状态已变动')
})

test('a draft outlasts a refused save, and is saved once, by its own firm', async () => {
  const url = `/draft/${await trader.post('/draft')}`
  await expect(supplier.post(url, { valid: true })).rejects.toThrow('已失效')
  await expect(trader.post(url)).rejects.toThrow('填写有误')
  expect(await trader.post(url, { valid: true })).toBe('草稿内容')
  await expect(trader.post(url, { valid: true })).rejects.toThrow('已失效')
})

test('a draft that was left for a month is cleared away, and a younger one stays', async () => {
  const urls = []
  // Each `prepare` first clears drafts older than 30 days. On 1 April that reaches back to 2
  // March, so the first draft goes and the second, 29 days old, stays.
  for (const day of ['2024-03-01', '2024-03-03', '2024-04-01']) {
    vi.setSystemTime(day)
    urls.push(`/draft/${await trader.post('/draft')}`)
  }
  await expect(trader.post(urls[0], { valid: true })).rejects.toThrow('已失效')
  expect(await trader.post(urls[1], { valid: true })).toBe('草稿内容')
})
