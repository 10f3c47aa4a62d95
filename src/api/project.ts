import { del, get, list, path, post, put, type Id, type ListQuery } from './request'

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
export interface PlanProject extends ProjectFields {
  id: number
}

/** A project as its form sends it: with province, city and district once more. */
type ProjectBody = ProjectFields & { areaInfo: string[] }

const PROJECT = '/steel/purchase/project'

export const listProject = (query: ListQuery) => list<PlanProject>(`${PROJECT}/list`, query)
export const getProject = (id: Id) => get<PlanProject>(PROJECT + path`/${id}`)
export const addProject = (project: ProjectBody) => post(PROJECT, project)
export const updateProject = (project: ProjectBody) => put(PROJECT, project)
export const delProject = (id: Id) => del(PROJECT + path`/${id}`)
