/*
 * Lets logged-in users read and change their own profile, avatar and password, and adds the routes
 * for a new phone number. The routes here take no user id from the input: the account comes from
 * the call, so a caller reaches only its own record.
 */
import { z } from 'zod'
import { checkPassword, hashPassword, newPassword } from '../account/passwords'
import { users } from '../account/people'
import { endOtherSessions } from '../account/sessions'
import type { Area } from '../core/area'
import type { UserCall } from '../core/call'
import { filled, parse } from '../core/fields'
import { refuse } from '../core/reply'
import { loggedIn } from '../core/route'
import { phoneChangeRoutes } from './phone-change'

const PROFILE = '/system/user/profile'

const profileForm = z.object({
  nickName: filled('请修改姓名').refine((name) => name.length <= 30, '姓名不能超过30个字'),
  email: z.string().trim().max(50).nullish(),
})

function updateProfile(call: UserCall) {
  // A null or missing e-mail keeps the stored one, but an empty string is not nullish and so
  // replaces it.
  const { nickName, email } = parse(profileForm, call.input)
  users.update(call, call.user, { nickName, email: email ?? call.user.email })
}

function updateAvatar(call: UserCall) {
  users.update(call, call.user, { avatar: parse(filled('请上传头像'), call.input.avatar) })
}

async function updatePassword(call: UserCall) {
  const form = parse(z.object({ oldPassword: z.string(), newPassword }), call.input)
  // Hashed before the password check, so that the callback below can write without waiting.
  const passwordHash = await hashPassword(form.newPassword)
  if (form.newPassword === form.oldPassword) refuse('新密码不能与旧密码相同')
  // Both writes sit in the callback, so they depend on the old password being accepted.
  await checkPassword(call, call.user.phonenumber, form.oldPassword, '旧密码错误', (user) => {
    users.update(call, user, { passwordHash })
    // This login stays, because the app logs out with it next.
    endOtherSessions(call)
  })
}

/** What users change of their own account. */
export const profileArea: Area = {
  name: 'profile',
  routes: [
    loggedIn.get(PROFILE, ({ user: { nickName, email = '', phonenumber } }) => ({
      nickName,
      email,
      tel: phonenumber,
    })),
    loggedIn.put(PROFILE, updateProfile),
    loggedIn.post(`${PROFILE}/editAvatar`, updateAvatar),
    loggedIn.put(`${PROFILE}/updatePwd`, updatePassword, { atomic: false }),
    ...phoneChangeRoutes,
  ],
}
