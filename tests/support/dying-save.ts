import { createService } from '@server/service'
import { PEOPLE } from '@server/service/account/seed'
import { areas } from '@server/service/areas'
import { CONTRACT_PATH, contracts } from '@server/service/contracts/records'
import { follow } from '@server/service/core/kind'
import { readSettings } from '@server/settings'

// A process that saves a contract form twice, as "WHOLE" and as "HALF", and is killed in the second
// save: once the contract, its lines and its totals are written, and before they are committed.

const [file, form] = process.argv.slice(2)
const { demo } = await createService(readSettings(), file)

const die = follow(contracts, (_, { contractCode, totalPrice }) => {
  if (contractCode === 'HALF' && totalPrice) process.kill(process.pid, 'SIGKILL')
})
areas.push({ name: 'killer', routes: [], follows: [die] })

for (const contractCode of ['WHOLE', 'HALF']) {
  await demo.as(PEOPLE.trader).post(CONTRACT_PATH, { ...JSON.parse(form), contractCode })
}
