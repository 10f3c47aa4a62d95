import type { MailList } from '@common/tenant'

/** Carriers and service providers have no counter of their own, nor have vehicles. */
const DIRECTORIES = [
  ['我的供应商', 'supplier', 'supplierAmount', '/pages/maillist/supplier-list'],
  ['我的承运商', 'carrier', 'supplierAmount', '/pages/maillist/carrier-list'],
  ['我的服务商', 'provider', 'supplierAmount', '/pages/maillist/server-list'],
  ['我的客户', 'customer', 'customerAmount', '/pages/maillist/customer-list'],
  [
    '我的司机',
    'driver',
    'steelDriverAmount',
    '/pages/express/express-driver-list/express-driver-list',
  ],
  [
    '我的车辆',
    'vehicle',
    'steelDriverAmount',
    '/pages/express/express-Vehicle-list/express-Vehicle-list',
  ],
] as const

/** The directories that the contacts tab offers: those whose counter is above 0. */
export const directoriesOf = (counters: MailList) =>
  DIRECTORIES.flatMap(([label, icon, counter, route]) =>
    counters[counter] > 0 ? [{ label, icon, route }] : [],
  )
