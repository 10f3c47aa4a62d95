export interface Profile {
  nickName: string
  /** null leaves the stored address as it is. */
  email: string | null
}

/** An SMS code, with the `uuid` of its sending. */
export interface SmsProof {
  smscode: string
  uuid: string
}

export interface AppUser {
  userId: number
  userName: string
  nickName: string
  /** The name on the identity card. Some services send none. */
  realName?: string
  avatar: string
  phonenumber: string
  tenantId: number | null
  /** 1 once the person is certified. */
  isAuth: number
}

/** A company of the user. */
export interface Tenant {
  id: number
  /** Empty on the one that a new user gets, until they certify it. */
  entName: string
  /** 1 once the company is certified. */
  isAuth: number
  /** 1 on the company that this login works for. */
  current?: number
}

/** A login that works for no company yet. */
export interface FreshLogin {
  access_token: string
  userId: number
}

export const LOGIN_TYPE = { password: 1, sms: 2, oneTap: 3 } as const

/** The `sendType` of an SMS code: what it is asked for. */
export const SMS_TYPE = { register: 1, login: 2 } as const

export type LoginForm = { username: string } & (
  | {
      loginType: typeof LOGIN_TYPE.password
      password: string
      code: string
      uuid: string
      status: 1
    }
  | { loginType: typeof LOGIN_TYPE.sms; smscode: string; smsuuid: string }
)

export const isMobile = (text: string) => /^1\d{10}$/.test(text)
