import type { DeliveryProject, ProjectFields } from '@common/delivery-project'
import type { Id, ListQuery } from '@common/protocol'
import { del, get, list, path, post, put } from './request'

/** A project as its form sends it: with province, city and district once more. */
type ProjectBody = ProjectFields & { areaInfo: string[] }

const PROJECT = '/steel/purchase/project'

export const listProject = (query: ListQuery) => list<DeliveryProject>(`${PROJECT}/list`, query)
export const getProject = (id: Id) => get<DeliveryProject>(PROJECT + path`/${id}`)
export const addProject = (project: ProjectBody) => post(PROJECT, project)
export const updateProject = (project: ProjectBody) => put(PROJECT, project)
export const delProject = (id: Id) => del(PROJECT + path`/${id}`)
