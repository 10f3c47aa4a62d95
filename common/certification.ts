export interface IdCardPictures {
  frontImage: string
  backImage: string
}

export interface IdCard {
  realName: string
  idcardNum: string
}

export interface RealNameForm extends IdCardPictures, IdCard {
  /** The recognition that name and number came from, if any. */
  ocrId: number | ''
}

export interface FaceCheck {
  recordId: number
  os: 'android' | 'ios'
  /** The service's own page that does the check. */
  url: string
}

/** What a business licence says. */
export interface LicenceText {
  entName: string
  entQualificationNum: string
  corporateName: string
}

/** A head bank or one of its branches. */
export interface Bank {
  code: string
  name: string
}
