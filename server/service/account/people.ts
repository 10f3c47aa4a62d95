import type { Member } from '@common/tenant'
import type { Caller, Context } from '../core/call'
import { Kind, type Stored } from '../core/kind'
import { refuse } from '../core/reply'

interface UserFields extends Omit<Caller, 'id'> {
  passwordHash: string
}

/** A company on the service: a tenant. */
interface FirmFields {
  entName: string
  /** The tax number, by which a partner record finds the firm that it stands for. */
  qualificationNum: string
  /** 1 once the company is certified. */
  isAuth: number
  corporateName: string
  tel: string
  province: string
  city: string
  district: string
  address: string
  /** The user ids of those who approve its records; the firm's head where nobody is named. */
  approvers?: number[]
}

export type User = Stored<UserFields>
export type Firm = Stored<FirmFields>

export const users = new Kind<UserFields>('user', {
  label: '用户',
  indexes: ['phonenumber'],
})

export const firms = new Kind<FirmFields>('firm', {
  label: '企业',
  indexes: ['qualificationNum'],
})

/** Repeats `firmIds` in a form that an index can find a firm's people by. */
const memberships = new Kind<{ firmId: number; userId: number }>('membership', { label: '成员' })

export function addUser(context: Context, fields: UserFields): User {
  const user = users.insert(context, fields)
  for (const firmId of user.firmIds) memberships.insert(context, { firmId, userId: user.id })
  return user
}

export function addMember(context: Context, firmId: number, user: User) {
  users.update(context, user, { firmIds: [...user.firmIds, firmId] })
  memberships.insert(context, { firmId, userId: user.id })
}

export function removeMember(context: Context, firmId: number, user: User) {
  const firmIds = user.firmIds.filter((id) => id !== firmId)
  users.update(context, user, { firmIds })
  memberships.removeAll(context, { firm: firmId, userId: user.id })
  // Nobody can log in without a company.
  if (!firmIds.length) addMember(context, addBlankFirm(context, user).id, { ...user, firmIds })
  const { approvers } = firms.get(context, firmId)
  firms.update(context, { id: firmId }, { approvers: approvers?.filter((id) => id !== user.id) })
}

/** A company that its one member can certify. */
export const addBlankFirm = (context: Context, { phonenumber }: Pick<Caller, 'phonenumber'>) =>
  firms.insert(context, {
    entName: `${startingName(phonenumber)}的企业`,
    qualificationNum: '',
    isAuth: 0,
    corporateName: '',
    tel: phonenumber,
    province: '',
    city: '',
    district: '',
    address: '',
  })

/** What a person is called until they are certified, or choose a name. */
export const startingName = (phonenumber: string) => `用户${phonenumber.slice(-4)}`

export const userByPhone = (context: Context, phone: string) =>
  users.first(context, { phonenumber: phone })

export const realNameOf = (user: Caller) => user.realName ?? user.nickName

export const membersOf = (context: Context, firmId: number) =>
  memberships.all(context, { firm: firmId }).map(({ userId }) => users.get(context, userId))

export const isMember = (context: Context, firmId: number, userId: number) =>
  users.get(context, userId).firmIds.includes(firmId)

/**
 * Finds the colleagues that a form names. One who has left the firm is refused by the name that the
 * form shows: the service names nobody to strangers.
 */
export function colleagueFinder(context: Context, firmId: number) {
  const colleagues = membersOf(context, firmId)
  return (userId: number | null, shownName?: string) =>
    colleagues.find(({ id }) => id === userId) ??
    refuse(shownName ? `${shownName}不是本企业的同事，请移除` : '请选择本企业的同事')
}

export const memberList = (context: Context, firmId: number): Member[] =>
  membersOf(context, firmId).map((user) => ({
    userId: user.id,
    nickName: user.nickName,
    realName: realNameOf(user),
    avatar: user.avatar,
  }))
