/*
 * Sixteen callers share one token and make 500 calls each, and the 8,000 calls are timed as a
 * whole to give a rate.
 */
import { PEOPLE } from '@server/service/account/seed'
import { millisecondsOf, type Measure } from '../measure'

const CALLERS = 16
const CALLS_EACH = 500

/** Logged-in calls over HTTP, from callers that each wait for their last reply. */
export default (async ({ server }) => {
  const token = await server.tokenOf(PEOPLE.trader)

  async function caller() {
    for (let call = 0; call < CALLS_EACH; call++) {
      const { code, msg } = await server.call('get', '/system/user/getUserInfo', {}, token)
      if (code !== 200) throw new Error(msg)
    }
  }

  const time = await millisecondsOf(() => Promise.all(Array.from({ length: CALLERS }, caller)))
  // The time is in milliseconds: 8,000 calls in 4,000 ms make 2,000 a second.
  const value = (CALLERS * CALLS_EACH * 1000) / time
  return [{ name: 'calls through ksn-request', value, unit: '/s' }]
}) satisfies Measure
