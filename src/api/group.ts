/*
 * Manages chat groups: creating them, adding members, renaming, notices, pinning, leaving and
 * deleting. Most changes are posts that name the group in the body, while reading and deleting put
 * its id in the path.
 */
import type { ChatGroup, GroupMember } from '@common/conversation'
import type { Id } from '@common/protocol'
import { del, get, path, post } from './request'
import { withLists } from './with-lists'

/**
 * The body key is `_Id`, with underscore and capital, and goes out exactly so.
 */
type Named = { _Id: Id }
type Members = { userList: GroupMember[] }

/**
 * Sends the members alone; a group that already exists is extended through `addUserJoin`, which
 * needs its id too.
 */
export const addGroup = (data: Members) => post('/system/group', data)
export const addUserJoin = (data: Named & Members) => post('/system/group/addUserJoin', data)
export const getGroupInfo = (id: Id) =>
  withLists(get<ChatGroup>(path`/system/group/${id}`), { userList: [] })
export const modifyGroupName = (data: Named & { updateName: string }) =>
  post('/system/group/modifyGroupName', data)
export const publishNotice = (data: Named & { notification: string }) =>
  post('/system/group/publishNotice', data)
export const setToTop = (data: Named) => post('/system/group/setToTop', data)
export const cancelToTop = (data: Named) => post('/system/group/cancelToTop', data)
export const quitGroup = (data: Named) => post('/system/group/quitGroup', data)
export const deleteById = (id: Id) => del(path`/system/group/deleteById/${id}`)

// Further calls, for services that offer them.
export const modifyNickname = (body: object) => post('/system/group/modifyNickname', body)
