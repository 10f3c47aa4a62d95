export interface UnitContact {
  id?: number
  name: string
  tel: string
}

/** A company in a firm's address book, without the role and the tax number of a partner. */
export interface LinkedUnitFields {
  memberFullname: string
  tel: string
  province: string
  city: string
  district: string
  /** The district's code. */
  areaCode: string
  address: string
  remark?: string | null
  contactsList: UnitContact[] | null
  bankList: { bankName: string; bankDeposit: string; bankNum: string }[] | null
}

export interface LinkedUnit extends LinkedUnitFields {
  id: number
}

/** A row of the list of all units' contacts. */
export interface ListedContact extends UnitContact {
  companyName: string
}

/** What the older lists show of a company. */
export type UnitRow = Pick<LinkedUnit, 'id' | 'memberFullname' | 'contactsList'>

/** A linked unit with one of its contacts. */
export interface UnitPick {
  companyId: number
  companyName: string
  companyContactsId?: number
  contactsTel: string
  contactsName: string
}
