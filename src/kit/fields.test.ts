/*
 * Builds small pages of cells and goods lines, and checks which row a form's notice scrolls into
 * view. Each notice goes in as a failed check, and the row is known by its text.
 */
import { expect, test, vi } from 'vitest'
import { showFailure } from './fields'

const cell = (label: string, field: string) =>
  `<div class="van-cell"><div class="van-cell__title">${label}</div>${field}</div>`
const typed = (label: string, value = '') => cell(label, `<input value="${value}">`)
const line = (value: string, label = '采购单价') =>
  `<article class="goods-line"><dl><div><dt>${label}</dt><dd>${value}</dd></div></dl></article>`

/** What stands in the field that this notice brings into view. */
function fieldShownFor(notice: string) {
  // The spy outlives a case, so calls from the one before are dropped.
  const shown = vi.spyOn(Element.prototype, 'scrollIntoView').mockReset()
  expect(showFailure([[false, notice]])).toBe(notice)
  const [row] = shown.mock.contexts as Element[]
  return row?.textContent
}

// "收货地址" shares two of four characters with both "收货单位" and "详细地址". The latter's empty input adds
// 0.25, so it wins by 2.25 to 2. The last notice fits nothing, and no field is required, so
// nothing scrolls.
test.each([
  ['请输入收货人手机号', '收货人手机号'],
  ['请选择收货地址', '详细地址'],
  ['请选择承运商', '所属企业'],
  ['手机号格式不正确', '收货人手机号'],
  ['采购单价不能为0', '采购单价0.00'],
  ['请选择项目', '请选择项目'],
  ['请勾选隐私协议', '登录即代表同意'],
  ['操作过于频繁', undefined],
])('"%s" brings into view %s', (notice, field) => {
  document.body.innerHTML = `<div class="page">
    ${typed('收货单位', '项目部')} ${typed('收货人手机号', '136')} ${typed('详细地址')}
    ${cell('所属企业', '<span class="placeholder">请选择承运商企业</span>')}
    ${typed('项目名称', '人才公寓')} ${line('3680.00')} ${line('0.00')}
    <article class="goods-line"><button class="text-warning">请选择项目</button></article>
    <div role="checkbox" aria-checked="false">登录即代表同意</div>
  </div>`
  expect(fieldShownFor(notice)?.replace('请选择承运商企业', '')).toBe(field)
})

test('of fields that fit alike, the required one is brought into view', () => {
  document.body.innerHTML = `<div class="page">
    ${typed('项目名称')} ${cell('<span class="required">项目</span>', '<i class="placeholder"></i>')}
  </div>`
  // Both labels share two characters: being required makes 2.5, an empty input only 2.25.
  expect(fieldShownFor('请选择产品项目')).toBe('项目')
})

test.each([
  // The site's name holds most of another field's label.
  ['应急供水工程的螺纹钢 Φ20：请选择产地', '产地暂无'],
  ['调整后的小计不能小于0', '小计-80.00'],
])('of several lines, "%s" brings into view the one that it is about', (notice, field) => {
  // "暂无" counts as empty, yet "不能小于0" looks for a negative figure first, so -80.00 is found.
  document.body.innerHTML = `<div class="page">
    ${typed('供应商')} ${line('澜江钢铁', '产地')} ${line('暂无', '产地')}
    ${line('36.80', '小计')} ${line('-80.00', '小计')} ${line('暂无', '小计')}
  </div>`
  expect(fieldShownFor(notice)).toBe(field)
})
