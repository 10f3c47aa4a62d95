/*
 * Mounts the supplier card of a contract after its partner has been edited, to pin down which
 * values follow the partner. The name and the tax number must be those from before the edit, while
 * the telephone must be the new one.
 */
import { expect, test } from 'vitest'
import { h } from 'vue'
import { demoContract } from '../../../../server/service/contracts/demo'
import { CONTRACTS } from '../../../../server/service/contracts/seed'
import { demoPartner } from '../../../../server/service/partners/demo'
import { testService } from '../../../../server/service/testing'
import { callAs, mountInPage } from '../../../../tests/support/mount'
import ContractSupplierCard from './ContractSupplierCard.vue'

const { trader } = await testService()

test('editing the partner changes neither the name nor the tax number on its contract', async () => {
  const contract = demoContract(trader, CONTRACTS.purchaseApproved)
  // Found by the seller's name on the contract, so this has to come before the edit that renames
  // the partner.
  const partner = demoPartner(trader, contract.sellerFullName!)
  const changes = { entName: '另一家公司', qualificationNum: '91000000', tel: '021-60000000' }
  await trader.post('/system/tenant/company/editCompany', { ...partner, ...changes })
  callAs(trader)
  const { screen } = await mountInPage(() => () => h(ContractSupplierCard, { contract }))

  const shown = screen.findAll('.value').map((value) => value.text())
  // Neither the order nor the other values on the card matter to this match.
  expect(shown).toEqual(
    expect.arrayContaining([partner.entName, partner.qualificationNum, changes.tel]),
  )
})
