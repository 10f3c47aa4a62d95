export interface Licence {
  /** The address of its picture. */
  entLicense: string
  entName: string
  entQualificationNum: string
}

export interface AgentApplication extends Licence {
  corporateName: string
  corporateIdCard: string
  entBankCard: string
  entBankName: string | null
  entBankCode?: string
}

/** One attempt to certify a company; each of its steps names it. */
export interface CertificationCase {
  verifyId: number | string
}

export interface Carrier {
  id: number
  entName: string
  corporateName?: string | null
  tel?: string | null
}

export interface LogisticsCarrier extends Carrier {
  /** The contact person. */
  corporateName: string
  tel: string
}

export interface Member {
  userId: number
  nickName: string
  realName: string
  avatar: string
}

/** The current company's members, and how many partners of each kind it has. */
export interface MailList {
  userList: Member[]
  supplierAmount: number
  customerAmount: number
  steelCompanyAmount: number
  steelContactsAmount: number
  steelDriverAmount: number
}
