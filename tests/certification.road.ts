/*
 * Takes a newcomer through the ways to be certified: as a person and then for a company, as its
 * legal representative or its agent, and on the two older pages by bank card or with a face check.
 * Helpers fill in what the ways have in common, up to the step where they part. Some refused input
 * is tried on the way, before the right one.
 */
import { readFileSync } from 'node:fs'
import { DEMO_AMOUNT } from '@server/service/certification/agent'
import {
  certifyPerson,
  COMPANY_LIST,
  fillLicence,
  passFaceCheck,
  photograph,
  proveBySmsCode,
} from './support/account'
import type { Phone } from './support/phone'
import { expect, PEOPLE, test } from './support/road'
import { DEMO_CODE } from './support/server'

const COMPANY = '杭州远岚建材有限公司'

/** From the company list, where the guard stops the uncertified person first. */
async function certifyPersonAndFillLicence(phone: Phone, way: string) {
  await phone.tap(COMPANY)
  await certifyPerson(phone, '孙晓')
  await phone.isAt(COMPANY_LIST)

  // The guard sent the first tap to the person's certification and then back to the list, so the
  // company has to be tapped again.
  await phone.tap(COMPANY)
  await phone.tap(way)
  await fillLicence(phone, COMPANY, '91330109MA2KS00044', '孙晓')
}

async function findsCompanyCertified(phone: Phone, pagesBack: number) {
  // Waits until no overlay is visible before going back. The agent's way is one page deeper than
  // the representative's: 3 steps back against 2.
  await expect(phone.screen.locator('.van-overlay:visible')).toHaveCount(0)
  for (let page = 0; page < pagesBack; page++) await phone.back()
  await phone.isAt(COMPANY_LIST)
  await phone.sees('已认证')
}

/**
 * `field` is the text the form shows at that moment: a placeholder at first, later the bank
 * chosen, as when 招商银行 gives way to 中国建设银行.
 */
async function chooseBank(phone: Phone, field: string, search: string, bank: string) {
  await phone.tap(field)
  await phone.type('请输入银行名称', search)
  // Putting the keyboard away is enough to search.
  await phone.front.getByPlaceholder('请输入银行名称').blur()
  await phone.tap(bank)
}

test('a newcomer certifies as person, then as legal representative', async ({ phoneOf }) => {
  const phone = await phoneOf(PEOPLE.newcomer, COMPANY_LIST)
  await certifyPersonAndFillLicence(phone, '我是企业法定代表人')
  await phone.tap('《入驻协议》')
  await expect(phone.screen.frameLocator('iframe').getByRole('heading')).toContainText('入驻协议')
  await phone.back()
  await proveBySmsCode(phone)
  await findsCompanyCertified(phone, 2)
})

test('a newcomer certifies as person, then as agent', async ({ phoneOf }) => {
  const phone = await phoneOf(PEOPLE.newcomer, COMPANY_LIST)
  await certifyPersonAndFillLicence(phone, '我是企业代理人')
  await phone.type('法定代表人身份证号码', '330109197001010011')
  await chooseBank(phone, '请选择开户总行', '招商', '招商银行')
  await chooseBank(phone, '请选择开户支行名称', '上海', '招商银行上海分行')
  // Another head bank empties the branch.
  await chooseBank(phone, '招商银行', '建设', '中国建设银行')
  await chooseBank(phone, '请选择开户支行名称', '杭州', '中国建设银行杭州分行')
  await phone.type('请输入企业对公账户', '33050161000012345678')
  await phone.tap('确认提交')

  // The wait for the download starts together with the tap, as one begun afterwards could miss it.
  const [letter] = await Promise.all([
    phone.page.waitForEvent('download'),
    phone.tap('点此处下载授权书模板'),
  ])
  expect(readFileSync(await letter.path(), 'utf8')).toMatch(/^%PDF/)

  await photograph(phone, '授权书照片')
  await phone.sees('已向您的账号33050161000012345678汇入一笔确认金额')
  await phone.type('请输入打款金额', '0.99')
  await phone.tap('提交认证')
  await phone.isTold('打款金额不正确')

  await phone.tap('提交认证')
  await phone.type('请输入打款金额', String(DEMO_AMOUNT))
  await phone.tap('提交认证')
  // Anchored, so a longer message that merely contains these words does not pass.
  await phone.isTold(/^认证成功$/)
  await findsCompanyCertified(phone, 3)
})

async function fillOlderForm(phone: Phone) {
  await phone.tap('确认提交')
  await phone.isTold('请选择正确的身份证照片')
  await photograph(phone, '身份证正面')
  await photograph(phone, '身份证反面')
  await phone.type('请输入真实姓名', '孙晓')
  await phone.type('请输入身份证号', '33010919900101002X')
  await phone.tap('发送验证码')
  await phone.isTold('短信已发送')
  await phone.type('短信验证码', DEMO_CODE)
  // Sent without the card number that the bank card page asks for besides, so that test meets the
  // refusal first.
  await phone.tap('确认提交')
}

test('a newcomer certifies on the older page for bank cards', async ({ phoneOf }) => {
  const phone = await phoneOf(PEOPLE.newcomer, '/pages/person/card')
  await fillOlderForm(phone)
  await phone.isTold('请输入本人办理的银联银行卡号')
  await phone.type('请输入本人办理的银联银行卡号', '6200000012345678')
  await phone.tap('确认提交')
  await phone.isAt('/pages/enterprise/success')
})

test('a newcomer certifies on the older page with a face check', async ({ phoneOf, loose }) => {
  test.skip(loose, 'only the embedded service has a page in place of the phone’s own face check')
  const phone = await phoneOf(PEOPLE.newcomer, '/pages/person/face')
  await fillOlderForm(phone)
  await passFaceCheck(phone)
  await phone.isTold('认证成功！')
})
