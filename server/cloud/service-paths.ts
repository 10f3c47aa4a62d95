/** How the app's calls begin. A firm's service may keep other things beside them, for itself alone. */
const BEGINNINGS = Object.entries({
  app: ['app'],
  auth: ['ksnlogin', 'logout', 'register', 'scanLogin', 'smslogin', 'unilogin', 'wxBindTel'],
  code: [''],
  express: ['driver', 'express', 'jxcDriver', 'tms', 'waybill'],
  oa: ['oa'],
  purchase: ['purchaseorder'],
  steel: ['capital', 'express', 'purchase', 'sales', 'steel', 'warehouse'],
  system: [
    'common',
    'company',
    'contract',
    'conversation',
    'dict',
    'external',
    'files',
    'group',
  ].concat('menu', 'msg', 'product', 'realname', 'sku', 'sms', 'syscarrier', 'tenant', 'user'),
  tenant: ['company'],
  tms: ['truckCompanybind'],
}).flatMap(([first, seconds]) => seconds.map((second) => `/${first}/${second}`))

const pathOf = (url: string) => url.split('?')[0]

/** Whether the app has calls to such a path. */
export const isAppCall = (url: string) =>
  BEGINNINGS.some((beginning) => `${pathOf(url)}/`.startsWith(beginning.replace(/\/?$/, '/')))

/** ".." and ".", which a service may also take when they are encoded twice or end with ";". */
const CLIMBING = /^(\.|%2e){1,2}(;|$)/i

/**
 * A path on the business service: it neither names a host nor climbs, however it is spelled. A value
 * in it may hold an encoded "/".
 */
export function isServicePath(url: string) {
  const path = pathOf(url)
  if (!/^\/(?!\/)[^\s\\#]*$/.test(path)) return false
  try {
    return !decodeURIComponent(path)
      .split(/[\\/]|%2f|%5c/i)
      .some((segment) => CLIMBING.test(segment))
  } catch {
    return false
  }
}
