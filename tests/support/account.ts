/*
 * Walks a phone through registration, login, the certification of a person and that of a company.
 * Each helper does one stretch and expects the page it needs to be open already; several end by
 * waiting for a message or an element, so that the next can follow at once. The demo code serves
 * for the picture check as well as for text messages.
 */
import { expect } from '@playwright/test'
import type { Phone } from './phone'
import { SAMPLES } from './samples'
import { DEMO_CODE } from './server'

// The steps from a visitor to a certified person in a certified company.

export const COMPANY_LIST = '/pages/my/company/company-list/company-list'
const HOME = '/pages/index/new_index'

export async function typePassword(phone: Phone, number: string, password: string) {
  await phone.type('请输入手机号', number)
  await phone.type('请输入密码', password)
  await phone.type('请输入验证码', DEMO_CODE)
}

export async function typeSmsCode(phone: Phone, number: string, code = DEMO_CODE) {
  await phone.type('您的手机号', number)
  await phone.tap('发送验证码')
  await phone.isTold('短信已发送，请注意查收')
  // Typed only after the notice, when the sending is confirmed.
  await phone.type('短信验证码', code)
}

export const acceptAgreement = (phone: Phone) => phone.tap('登录即代表同意')

export async function enter(phone: Phone, company: string) {
  await phone.tap(company)
  await phone.isAt(HOME)
}

/** On the registration page. */
export async function register(phone: Phone, number: string, password: string) {
  await typeSmsCode(phone, number)
  await phone.type('请输入密码', password)
  await phone.tap('立即注册')
  await phone.isTold('注册成功')
}

/** From the registration page to the choice of a company. */
export async function logInAfterRegistering(phone: Phone, number: string, password: string) {
  await phone.tap('已有账号，前去登录')
  // The picture has to be there before the code that belongs to it is typed.
  await expect(phone.screen.getByAltText('图形验证码')).toBeVisible()
  await typePassword(phone, number, password)
  await acceptAgreement(phone)
  await phone.tap('登录')
}

export async function photograph(phone: Phone, label: string) {
  // The tile is then sought in the figure with the same label, so that a picture uploaded
  // elsewhere on the form does not count.
  await phone.choose(phone.screen.getByRole('button', { name: label }), SAMPLES.picture)
  await expect(
    phone.screen.locator('figure', { hasText: label }).locator('.file-tile'),
  ).toBeVisible()
}

export async function passFaceCheck(phone: Phone) {
  const face = phone.screen.frameLocator('iframe')
  await face.getByText('确认是本人').tap()
  // Waits for the end of the check, as going back sooner could leave it unfinished.
  await expect(face.getByText('核验已完成')).toBeVisible()
  await phone.back()
}

/** On the page where the guard stops a person who is not certified, and back from it. */
export async function certifyPerson(phone: Phone, name: string) {
  await phone.isAt('/pages/person/person')
  await expect(phone.screen.getByPlaceholder('请输入您的姓名')).toBeFocused()
  await phone.type('请输入您的姓名', name)
  await phone.type('请输入身份证号', '33010919900101002X')
  await photograph(phone, '上传身份证正面')
  await photograph(phone, '上传身份证反面')
  // After the photographs the page asks for the details by hand; the name and number typed before
  // them are what is submitted.
  await phone.isTold('请手动填写')
  await phone.tap('确认提交')
  await passFaceCheck(phone)
}

export async function fillLicence(
  phone: Phone,
  name: string,
  taxNumber: string,
  legalPerson: string,
) {
  await photograph(phone, '营业执照照片')
  await phone.type('请输入企业名称', name)
  await phone.type('统一社会信用代码或工商注册号', taxNumber)
  await phone.type('法定代表人姓名', legalPerson)
}

/** On the legal representative's filled form. */
export async function proveBySmsCode(phone: Phone) {
  await phone.tap('确认提交')
  await phone.tap('发送验证码')
  await phone.isTold('短信已发送')
  await phone.type('短信验证码', DEMO_CODE)
  await phone.tap('提交认证')
  // Anchored at both ends, so that a longer message with these words in it does not pass.
  await phone.isTold(/^认证成功$/)
  await phone.tap('取消')
}
