/*
 * Keeps a firm's address book of units, each stored with its contacts and bank accounts inside it.
 * The common resource routes serve the units, with new ones read through a checked form, while a
 * separate route turns the nested contacts into one paged list.
 */
import { z } from 'zod'
import type { LinkedUnitFields, ListedContact } from '@common/linked-unit'
import type { Area } from '../core/area'
import type { Call } from '../core/call'
import { field, filled, parse } from '../core/fields'
import { FirmKind } from '../core/kind'
import { rowsReply } from '../core/reply'
import { pageOf, resource } from '../core/resource'
import { get } from '../core/route'
import { seedLinkedUnits } from './seed'

const linkedUnits = new FirmKind<LinkedUnitFields>('linkedUnit', {
  label: '关联单位',
  search: (unit) => [unit.memberFullname],
})

const { text } = field
const form = z.object({
  memberFullname: filled('请输入名称'),
  tel: filled('请输入企业联系电话'),
  province: text,
  city: text,
  district: text,
  areaCode: text,
  address: text,
  remark: text,
  contactsList: field.list(z.object({ name: filled('请输入联系人'), tel: filled('请输入手机号') })),
  bankList: field.list(z.object({ bankName: text, bankDeposit: text, bankNum: text })),
})

/**
 * Contacts get their ids from the store because the flat list mixes those of several units, where
 * a position within one unit would repeat.
 */
function readUnit(call: Call): LinkedUnitFields {
  const unit = parse(form, call.body)
  const contactsList = unit.contactsList.map((contact) => ({ ...contact, id: call.store.nextId() }))
  return { ...unit, contactsList }
}

/** An address book is small enough to be read whole. */
function listContacts(call: Call) {
  // Flattened before paging, so that a page counts contacts and not units.
  const contacts = linkedUnits
    .all(call, { firm: call.firmId }, { descending: true })
    .flatMap(({ contactsList, memberFullname }): ListedContact[] =>
      (contactsList ?? []).map((contact) => ({ ...contact, companyName: memberFullname })),
    )
  // With 6 contacts, page 2 of size 2 takes places 2 and 3, while the total stays 6.
  const { offset, limit } = pageOf(call)
  return rowsReply(contacts.slice(offset, offset + limit), contacts.length)
}

/** An address book of companies and their contacts, apart from the partners. */
export const linkedUnitsArea: Area = {
  name: 'linked-units',
  routes: [
    ...resource('/steel/steel/company', linkedUnits, {
      list: {},
      getVisible: (unit) => unit,
      add: readUnit,
    }),
    get('/steel/steel/company/contactsList', listContacts),
  ],
  seed: seedLinkedUnits,
}
