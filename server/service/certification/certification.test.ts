/*
 * Exercises certification through the real routes of one test service: people by face page, people
 * on the older pages, then companies by code or by letter and amount. Each group has helpers that
 * fill in a valid form and let a test override single fields, so a refusal comes from the one
 * value changed. Company tests reuse one licence, and `firmFor` refuses a certified company, so
 * each of them needs that firm to be uncertified when it begins.
 */
import { describe, expect, test, vi } from 'vitest'
import { firms, users } from '../account/people'
import { createAccount } from '../account/registration'
import { BUYING_FIRM, PEOPLE } from '../account/seed'
import type { Actor } from '../core/demo'
import { DAY, HOUR } from '../core/time'
import { firmView } from '../partners/views'
import { testService } from '../testing'
import { DEMO_AMOUNT } from './agent'

const { context, demo, dispatch, trader, manager, newcomer } = await testService()

/**
 * Opens a hosted address without any login, as a browser would. The result is undefined when the
 * reply carries no document, which is how the tests see that a letter is gone.
 */
const visit = async (method: string, url: string) =>
  ((await dispatch({ method, url })) as { data?: { content: string } }).data?.content

describe('a person', () => {
  const ID_CARD = {
    realName: '孙晓',
    idcardNum: '33010919900101002X',
    frontImage: '/files/front.png',
    backImage: '/files/back.png',
  }
  const submit = (changes = {}) =>
    newcomer.post('/system/realname/addKSNRealNameToFace', { ...ID_CARD, ...changes })
  const status = async () => (await newcomer.post('/system/realname/getLoginUserCertInfo')).status

  test.each([
    [{ realName: ' ' }, '请输入您的姓名'],
    [{ idcardNum: '330109' }, '请输入正确的身份证号'],
    [{ backImage: '' }, '请上传身份证反面'],
  ])('is refused with %o', (changes, refusal) => expect(submit(changes)).rejects.toThrow(refusal))

  // `keep` deletes the earlier submission, so its address matches no record. The record id opens
  // nothing either, since the page is looked up by the hash of its key. Passing the check clears
  // that hash, so a second post finds the link spent.
  test('is certified by the face page of the latest submission alone, once', async () => {
    const [earlier, { url, recordId }] = [await submit(), await submit()]
    for (const other of [earlier.url, `/hosted/face/${recordId}`]) await visit('post', other)
    expect(await visit('get', url)).toContain('模拟')
    expect(await status()).toBe(0)

    await visit('post', url)
    expect(await status()).toBe(1)
    expect(await visit('post', url)).toContain('已失效')
  })
})

describe('a person on the older pages', () => {
  // Raised before each use, so every registration gets a number of its own, beginning with
  // 13500000001.
  let lastNumber = 13500000000
  const registered = () => demo.as(createAccount(context, String(++lastNumber), '').phonenumber)
  const isRealName = async (person: Actor) =>
    (await person.post('/system/user/getIsRealName')).isRealName

  // Asks for a code first and spreads the answer over the form. `changes` comes last so that it
  // can replace even the code, and `codeFor` lets somebody else ask for it.
  async function submit(person: Actor, proof: string, changes = {}, codeFor = person) {
    return person.post(`/system/realname/addUserRealname/${proof}`, {
      realName: '孙晓',
      idcardNum: '33010919900101002X',
      cardUrlPositive: '/files/front.png',
      cardUrlOther: '/files/back.png',
      smscode: '1234',
      ...(await codeFor.post('/system/sms/getSmsCodeByUser')),
      ...changes,
    })
  }

  test.each([
    ['phone', {}, { smscode: '9999' }, '验证码错误'],
    ['card', { bankCardNum: '6200000012345678' }, { bankCardNum: '' }, '银行卡号'],
  ])(
    'is certified by %s, with a whole form and their own code',
    async (proof, good, bad, refusal) => {
      const person = registered()
      await expect(submit(person, proof, bad)).rejects.toThrow(refusal)
      // The form is good here, but the code was requested by the trader, so it does not prove this
      // person's number.
      await expect(submit(person, proof, good, trader)).rejects.toThrow('验证码已失效')
      expect(await isRealName(person)).toBe(0)
      await submit(person, proof, good)
      expect(await isRealName(person)).toBe(1)
    },
  )

  test('is certified by face only after the face page', async () => {
    const person = registered()
    const { certifyId } = await submit(person, 'face')
    expect(await isRealName(person)).toBe(0)
    // `certifyId` is the address without its path, in other words the key, so the test puts the
    // path back in front.
    await visit('post', `/hosted/face/${certifyId}`)
    expect(await isRealName(person)).toBe(1)
  })
})

describe('a company', () => {
  const LICENCE = {
    entLicense: '/files/licence.png',
    entName: '苏州青禾金属材料有限公司',
    entQualificationNum: '91320507MA2KS00033',
  }
  // The branch code is the bank's 104 followed by the city's place padded to nine digits, so
  // 104000000001 is the first city's branch. It belongs to 中国银行 alone, which is why another bank
  // name is refused below.
  const AGENCY = {
    corporateName: '周岚',
    corporateIdCard: '320507198001010011',
    entBankName: '中国银行',
    entBankCode: '104000000001',
    entBankCard: '6200000012345678',
  }
  const step = (actor: Actor, name: string, data: object) =>
    actor.post(`/system/tenant/companyauth/${name}`, data)
  const asLegalPerson = (actor: Actor, changes = {}) =>
    step(actor, 'submitCorporateCert', { ...LICENCE, ...changes })
  const asAgent = (changes = {}) =>
    step(trader, 'submitAgentCert', { ...LICENCE, ...AGENCY, ...changes })
  // Spreading the attempt passes on its `verifyId`, by which the step finds it.
  const giveLetter = (attempt: object) =>
    step(trader, 'submitAuthLicense', { ...attempt, authLicense: '/files/letter.png' })
  const giveAmount = (attempt: object, verifyAmount: unknown) =>
    step(trader, 'submitVerifyAmount', { ...attempt, verifyAmount })
  const secondFirm = () => firms.get(context, trader.call.user.firmIds[1])

  // Sending comes first and has its own status check, so an agent's attempt is already refused
  // there and its code is never submitted.
  async function giveCode(actor: Actor, attempt: object, smsCode = '1234') {
    await step(actor, 'sendEntAuthSmscode', attempt)
    await step(actor, 'submitEntAuthSmscode', { ...attempt, smsCode })
  }

  // Marks the person as certified directly, because company certification is refused to anybody
  // who is not.
  function registered(phone: string) {
    users.update(context, createAccount(context, phone, ''), { isAuth: 1 })
    return demo.as(phone)
  }

  test('is certified by its legal representative only after the right code', async () => {
    const attempt = await asLegalPerson(trader)
    await expect(giveCode(trader, attempt, '')).rejects.toThrow('请输入短信验证码')
    await expect(giveCode(trader, attempt, '9999')).rejects.toThrow('验证码错误')
    // The attempt still awaits its code, and a letter is accepted only from the two states of the
    // agent's path.
    await expect(giveLetter(attempt)).rejects.toThrow('状态已变动')
    await expect(step(trader, 'getVerifyResult', attempt)).rejects.toThrow('认证尚未完成')

    await giveCode(trader, attempt)
    // Another user's attempt is refused in the same words as one that does not exist.
    await expect(step(manager, 'getVerifyResult', attempt)).rejects.toThrow('不存在')
    // The right code only makes the attempt proven. The company itself changes when the result is
    // fetched.
    expect(secondFirm().isAuth).toBe(0)
    await step(trader, 'getVerifyResult', attempt)
    expect(secondFirm().isAuth).toBe(1)
  })

  test('is certified by an agent only after the letter and the right amount', async () => {
    await expect(asAgent({ entBankName: '招商银行' })).rejects.toThrow('不属于所选的总行')
    const attempt = await asAgent()
    expect(await visit('get', attempt.authLicenceUrl)).toMatch(/^%PDF/)
    await expect(giveCode(trader, attempt)).rejects.toThrow('状态已变动')
    await expect(giveAmount(attempt, DEMO_AMOUNT)).rejects.toThrow('请先上传授权书')

    await giveLetter(attempt)
    await expect(giveAmount(attempt, '0.99')).rejects.toThrow('打款金额不正确')
    await expect(step(trader, 'getVerifyResult', attempt)).rejects.toThrow('认证尚未完成')

    // The trailing zero shows that the amount is compared as a number and not as it was typed.
    await giveAmount(attempt, '0.180')
    await step(trader, 'getVerifyResult', attempt)
    expect(secondFirm()).toMatchObject({ isAuth: 1, corporateName: '周岚' })
    // Concluding an agent's attempt also adds the account that received the remittance to the
    // company's list.
    expect(firmView(context, secondFirm()).bankList.at(-1)?.tenantBankNum).toBe(AGENCY.entBankCard)
    // Concluding clears the hash of the letter's key, so its address leads nowhere afterwards.
    expect(await visit('get', attempt.authLicenceUrl)).toBeUndefined()
  })

  test('gets five wrong tries a day, however many attempts are started', async ({
    onTestFinished,
  }) => {
    async function tryAnew(amount: number) {
      const attempt = await asAgent()
      await giveLetter(attempt)
      await giveAmount(attempt, amount)
    }
    // Every round starts a new attempt, yet the tries add up because they are counted by company.
    // The sixth is refused even with the right amount.
    for (const amount of [1, 2, 3, 4, 5]) await expect(tryAnew(amount)).rejects.toThrow('不正确')
    await expect(tryAnew(DEMO_AMOUNT)).rejects.toThrow('错误次数过多')

    // 25 hours is just past the 24 that a wrong try counts for.
    vi.setSystemTime(Date.now() + 25 * HOUR)
    // Registered as a hook so that the clock is put back even when an expectation fails; later
    // tests would otherwise run in the future.
    onTestFinished(() => void vi.useRealTimers())
    await tryAnew(DEMO_AMOUNT)
  })

  test('loses an attempt that was left for a month, and its letter', async ({ onTestFinished }) => {
    const { authLicenceUrl } = await asAgent()
    vi.setSystemTime(Date.now() + 31 * DAY)
    onTestFinished(() => void vi.useRealTimers())
    // Starting any new attempt sweeps out unfinished ones older than 30 days. Here that removes
    // the one left 31 days ago, and with it the letter's key.
    await asLegalPerson(trader)
    expect(await visit('get', authLicenceUrl)).toBeUndefined()
  })

  const UNKNOWN = { entName: '宁波临港钢材有限公司', entQualificationNum: '91330200MA2KS00099' }
  // The trader's rows go through `firmFor`: a number borne by a certified firm they do not belong
  // to, typed in small letters; one firm's name with another's number, which makes two bearers;
  // the name of a certified firm alone; and a licence nobody bears, with no blank company to take
  // it.
  test.each([
    [PEOPLE.newcomer, {}, '请先完成个人实名认证'],
    [PEOPLE.manager, {}, '已被其他企业使用'],
    [PEOPLE.trader, { entQualificationNum: '91130208ma0ks00022' }, '添加为该企业的成员'],
    [PEOPLE.trader, { entName: BUYING_FIRM.entName }, '已被其他企业使用'],
    [PEOPLE.trader, { ...UNKNOWN, entName: BUYING_FIRM.entName }, '已完成认证'],
    [PEOPLE.trader, UNKNOWN, '不符'],
  ])('is not for %s to certify with %o', (phone, changes, refusal) =>
    expect(asLegalPerson(demo.as(phone), changes)).rejects.toThrow(refusal),
  )

  // Both attempts may start and be proven, since a licence is written to a firm only on
  // conclusion. Once the first has concluded, `firmFor` runs again for the second and finds a
  // certified firm of somebody else.
  test('that is still blank takes the licence, unless another was quicker', async () => {
    const [first, second] = ['13600000001', '13600000002'].map(registered)
    const [won, lost] = [await asLegalPerson(first, UNKNOWN), await asLegalPerson(second, UNKNOWN)]
    await giveCode(first, won)
    await giveCode(second, lost)

    await step(first, 'getVerifyResult', won)
    await expect(step(second, 'getVerifyResult', lost)).rejects.toThrow('添加为该企业的成员')
    // The match also fixes the length of the list, so exactly one firm may bear the number.
    expect(firms.all(context, { qualificationNum: UNKNOWN.entQualificationNum })).toMatchObject([
      { id: first.call.firmId, entName: UNKNOWN.entName, isAuth: 1 },
    ])
  })
})
