export interface ProjectFields {
  projectName: string
  /** The organisation that takes the goods. */
  projectCompany: string
  /** The site, as free text. */
  projectAddress: string
  receivePerson: string
  receivePersonTel: string
  province: string
  city: string
  district: string
  /** The street address within the district. */
  receiveAddress: string
  remark: string
}

/** A delivery project: a site that goods go to, with its receiver. */
export interface DeliveryProject extends ProjectFields {
  id: number
}
