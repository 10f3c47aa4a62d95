import { expect, test } from 'vitest'
import { testApp } from './testing'

const { call } = await testApp()

const MALFORMED = { code: 400, msg: '请求格式有误' }
const BAD_PATH = { code: 400, msg: '请求地址有误' }

test.each([
  ['text that is no JSON', '{"url":', MALFORMED],
  ['no record', 'null', MALFORMED],
  ['a poisoned prototype', '{"url":"/code","data":{"__proto__":{"isAuth":1}}}', MALFORMED],
  ['an unknown method', { url: '/code', method: 'trace' }, MALFORMED],
  ['a header that is no text', { url: '/code', header: { Authorization: {} } }, MALFORMED],
  ['a header of two lines', { url: '/code', header: { Authorization: 'a\r\nHost: b' } }, MALFORMED],
  ['no path', {}, BAD_PATH],
  ['a climbing path', { url: '/system/../code' }, BAD_PATH],
  ['a climbing path in disguise', { url: '/system/%2E%2e/code' }, BAD_PATH],
  ['another host', { url: 'http://127.0.0.1:1/code' }, BAD_PATH],
  ['another host without a scheme', { url: '//127.0.0.1:1/code' }, BAD_PATH],
  ['another host behind a login', { url: '@127.0.0.1:1/code' }, BAD_PATH],
  ['a broken escape', { url: '/system/dict/data/type/%E0' }, BAD_PATH],
  ['an unknown path', { url: '/nowhere' }, { code: 404, msg: '接口不存在' }],
  [
    'a body over the limit',
    { url: '/code', data: { text: 'x'.repeat(1024 * 1024) } },
    { code: 413, msg: '提交的内容过大' },
  ],
])('%s gets a clear answer and stops nothing', async (_, record, answer) => {
  expect(await call(record)).toEqual(answer)
  expect(await call({ url: '/code' })).toMatchObject({ code: 200 })
})
