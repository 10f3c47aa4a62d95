import { ROLE, type RelationType } from '@common/company'
import type { Id } from '@common/protocol'
import { carrierList, listCustomer, listSupplier, providerList } from '@/api/company'
import { navigateTo } from '@/kit/navigation'
import type { Route } from '@/kit/page-table'

/** A page, and the query key under which it takes the partner's id. */
interface PartnerPage {
  route: Route
  idKey: string
}

export const openPartnerPage = ({ route, idKey }: PartnerPage, id: Id) =>
  navigateTo(route, { [idKey]: id })

interface PartnerRole {
  relationType: RelationType
  label: string
  list: typeof listSupplier
  form: PartnerPage
  detail: PartnerPage
  /** The page that takes the place of a saved form; without one, the form goes back. */
  afterSave?: Route
}

export type RoleName = 'supplier' | 'customer' | 'sysCarrier' | 'sysSundry'

/** All that the four kinds of partner differ in. */
export const PARTNER_ROLES: Record<RoleName, PartnerRole> = {
  supplier: {
    relationType: ROLE.supplier,
    label: '供应商',
    list: listSupplier,
    form: { route: '/pages/supplier/supplier-add/supplier-add', idKey: 'id' },
    detail: { route: '/pages/supplier/supplier-detail/supplier-detail', idKey: 'supplierId' },
  },
  customer: {
    relationType: ROLE.customer,
    label: '客户',
    list: listCustomer,
    form: { route: '/pages/customer/customer-add/customer-add', idKey: 'customerId' },
    detail: { route: '/pages/customer/customer-detail/customer-detail', idKey: 'customerId' },
  },
  sysCarrier: {
    relationType: ROLE.carrier,
    label: '承运商',
    list: carrierList,
    form: { route: '/pages/carrier/carrier-add/carrier-add', idKey: 'id' },
    detail: { route: '/pages/carrier/carrier-detail/carrier-detail', idKey: 'supplierId' },
  },
  sysSundry: {
    relationType: ROLE.provider,
    label: '服务商',
    list: providerList,
    form: { route: '/pages/server/server-add/server-add', idKey: 'id' },
    detail: { route: '/pages/server/server-detail/server-detail', idKey: 'supplierId' },
    afterSave: '/pages/maillist/server-list',
  },
}
