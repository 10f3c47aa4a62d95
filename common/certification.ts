import type { SmsProof } from './user'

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

/** What each of the older certification pages rests on, besides its SMS code. */
export type Proof = 'phone' | 'card' | 'face'

export interface OlderRealNameForm extends IdCard, SmsProof {
  cardUrlPositive: string
  cardUrlOther: string
  bankCardNum?: string
}

/** A face check's page is this address followed by its `certifyId`. */
export const FACE_CHECK_PAGE = '/hosted/face'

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
