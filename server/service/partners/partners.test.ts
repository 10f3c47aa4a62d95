/*
 * Exercises the partner routes as members of several firms: first how one firm keeps its partners,
 * then what other firms can see of them. Most tests add the same new supplier, read it back with
 * the ids it was given, and act on that. A second add in the same role would be refused, so the
 * tests rely on not seeing each other's partners.
 */
import { describe, expect, test } from 'vitest'
import type { OwnCompany, Partner } from '@common/company'
import { firms } from '../account/people'
import { PEOPLE } from '../account/seed'
import { testService } from '../testing'
import { demoPartner } from './demo'
import { PARTNERS } from './seed'

const { trader, manager, supplierTrader, demo, context } = await testService()

const COMPANY = '/system/tenant/company'
const ACCOUNT = { tenantBankName: '华岳银行', tenantBankDeposit: '宝山支行', tenantBankNum: '6201' }
const NEW_SUPPLIER = {
  entName: '嘉兴禾川钢材有限公司',
  qualificationNum: '91330400MA9KS00001',
  tel: '057382000001',
  relationType: 1,
  bankList: [ACCOUNT],
  contactsList: [{ name: '沈一', tel: '13500000001' }],
}

const read = (id: number) => manager.get<Partner>(`${COMPANY}/getMallCompanyinfo/${id}/1`)
/**
 * The trader writes and the manager reads, since a partner belongs to the firm and not to the
 * member who added it. Insert replies with an id only; reading back gives the entry ids that later
 * steps need.
 */
const add = async (changes = {}) =>
  read((await trader.post(`${COMPANY}/insertCompany`, { ...NEW_SUPPLIER, ...changes })).id)
const edit = (partner: object) => trader.post(`${COMPANY}/editMallCompany`, partner)

describe('keeping partners', () => {
  test('a partner is listed and read in its own role only', async () => {
    const { id } = await add()
    const found = (list: string) => manager.get(`${COMPANY}/${list}?entName=禾川`)

    // No certified firm has this tax number, so isSettleIn is 0.
    expect(await found('supplierList')).toMatchObject([{ id, isSettleIn: 0 }])
    expect(await found('carrierList')).toEqual([])
    // Role 3 is valid in itself, so the refusal comes from comparing it with the stored role 1.
    await expect(manager.get(`${COMPANY}/getMallCompanyinfo/${id}/3`)).rejects.toThrow('不是承运商')
  })

  test('a credit code is used once in a role, and may hold another role', async () => {
    await add()
    await expect(add({ entName: '另一家' })).rejects.toThrow('已用于供应商“嘉兴禾川钢材有限公司”')
    await trader.post(`${COMPANY}/insertCompany`, { ...NEW_SUPPLIER, relationType: 3 })
    // With no firm behind the number, corporateName falls back to the first contact.
    expect(await trader.get('/system/syscarrier/list?entName=禾川')).toMatchObject([
      { corporateName: '沈一' },
    ])
  })

  test('an edit changes saved entries in place, adds new ones and keeps the role', async () => {
    const partner = await add()
    const [saved] = partner.bankList
    // The sent role 2 is ignored, because an edit saves under the stored one. The changed account
    // becomes a new entry that inherits the old one's firstId, so 6202 still sorts before the
    // added 6201. The untouched contact is skipped and keeps its id.
    await edit({
      ...partner,
      relationType: 2,
      bankList: [{ ...saved, tenantBankNum: '6202' }, ACCOUNT],
    })
    expect(await read(partner.id)).toMatchObject({
      bankList: [{ tenantBankNum: '6202' }, { tenantBankNum: '6201' }],
      contactsList: partner.contactsList,
    })
  })

  test("an edit that names another partner's account stores nothing", async () => {
    const partner = await add()
    const { bankList } = demoPartner(trader, PARTNERS.supplier)
    // The account belongs to the caller's own firm, so only the check of its companyId stops it.
    await expect(edit({ ...partner, entName: '改名', bankList })).rejects.toThrow('不属于该客商')
    // The new name is written before the accounts are checked, so this also proves that a refused
    // call undoes its earlier writes.
    expect(await read(partner.id)).toEqual(partner)
  })

  test('a removed account is no longer offered, but older records still read it', async () => {
    const { id, bankList } = await add()
    await trader.post(`${COMPANY}/removeCompanyBank/${bankList[0].id}`)

    expect((await read(id)).bankList).toEqual([])
    expect(await trader.get(`/steel/sales/bankinfo/${bankList[0].id}`)).toEqual({
      bankName: '华岳银行',
      bankDeposit: '宝山支行',
      bankNum: '6201',
    })
  })

  test("the firm's own accounts cannot be removed as a partner's", async () => {
    const [own] = await trader.get('/system/tenant/bank/list')
    // The account does belong to the caller's firm; the refusal comes from looking up its
    // companyId, here the firm itself, among the partners.
    await expect(trader.post(`${COMPANY}/removeCompanyBank/${own.id}`)).rejects.toThrow()
  })
})

describe('other firms', () => {
  test('neither see nor change a partner', async () => {
    const partner = await add()
    const [{ id: accountId }] = partner.bankList
    const [{ id: contactId }] = partner.contactsList
    // Inserting is an attempt too: the body carries entry ids of the first firm, which must not be
    // taken over.
    const attempts: [string, string, object?][] = [
      ['get', `${COMPANY}/${partner.id}`],
      ['get', `${COMPANY}/getMallCompanyinfo/${partner.id}/1`],
      ['get', `/system/user/selectCompanyUserList/${partner.id}`],
      ['get', `/system/tenant/bank/${accountId}`],
      ['get', `/steel/sales/bankinfo/${accountId}`],
      ['get', `/system/company/contacts/${contactId}`],
      ['post', '/system/tenant/bank/ksnList', { companyId: partner.id }],
      ['post', `${COMPANY}/editMallCompany`, { ...partner, entName: '改名' }],
      ['post', `${COMPANY}/insertCompany`, partner],
      ['post', `${COMPANY}/removeCompanyBank/${accountId}`],
      ['post', `${COMPANY}/removeCompanyContacts/${contactId}`],
    ]
    for (const attempt of attempts) {
      expect((await supplierTrader.send(...attempt)).msg, attempt[1]).toContain('无权查看')
    }
    // Insert creates the partner before it reaches the foreign entry ids, so an empty list shows
    // that nothing was left behind.
    expect(await supplierTrader.get(`${COMPANY}/supplierList?entName=禾川`)).toEqual([])
    expect(await read(partner.id)).toEqual(partner)
  })

  test("see a firm's own accounts only if that firm keeps them as a partner", async () => {
    const seller = await supplierTrader.get<OwnCompany>(`${COMPANY}/initTenantInfo`)
    const urls = [`${COMPANY}/${seller.id}`, `/system/tenant/bank/${seller.bankList[0].id}`]
    // The same user, acting in another of their firms. Even when certified it is refused, because
    // the seller has no partner record with its tax number.
    const stranger = demo.as(PEOPLE.trader, trader.call.user.firmIds[1])
    firms.update(context, { id: stranger.call.firmId }, { isAuth: 1 })

    for (const url of urls) {
      expect(await trader.send('get', url)).toMatchObject({ code: 200 })
      await expect(stranger.get(url)).rejects.toThrow('无权查看')
    }
  })

  test('are linked to a partner by tax number, once they are certified', async () => {
    const { id } = demoPartner(trader, PARTNERS.settledSupplier)
    const link = async () => ({
      isSettleIn: (await read(id)).isSettleIn,
      users: await trader.get(`/system/user/selectCompanyUserList/${id}`),
    })
    expect(await link()).toMatchObject({
      isSettleIn: 1,
      users: [{ realName: '赵强' }, { realName: '刘海峰' }],
    })

    // Nothing about the link is stored in the partner. Each read looks for a certified firm with
    // the number, so clearing isAuth drops both the mark and the users at once.
    firms.update(context, { id: supplierTrader.call.firmId }, { isAuth: 0 })
    expect(await link()).toEqual({ isSettleIn: 0, users: [] })
  })
})
