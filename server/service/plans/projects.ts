/*
 * Serves the delivery projects of a firm: the same form and checks apply to a new project and to
 * an edited one, and a project can be deleted only while no goods line refers to it.
 */
import { z } from 'zod'
import { projectChecks } from '@common/plan'
import type { Call } from '../core/call'
import { field, insist, parse } from '../core/fields'
import { refuse } from '../core/reply'
import { resource } from '../core/resource'
import { lineKind } from '../goods-lines/lines'
import { projects } from './records'

const projectForm = z.object({
  projectName: field.text,
  projectCompany: field.text,
  projectAddress: field.text,
  receivePerson: field.text,
  receivePersonTel: field.text,
  province: field.text,
  city: field.text,
  district: field.text,
  receiveAddress: field.text,
  remark: field.text,
})

function readProject(call: Call) {
  const project = parse(projectForm, call.body)
  insist(projectChecks(project))
  return project
}

export const projectRoutes = resource('/steel/purchase/project', projects, {
  list: { contain: ['projectCompany'] },
  getVisible: (project) => project,
  add: readProject,
  // The stored project plays no part: an edit sends the whole form, not just the changed fields.
  update: (_, call) => readProject(call),
  remove(project, call) {
    // Goods lines refer to a project by id alone and read its receiver from it, so one line is
    // enough to block the deletion.
    const inUse = lineKind<{ projectId: number }>().first(call, { projectId: project.id })
    if (inUse) refuse('该项目已有采购计划或采购单在使用，不能删除')
  },
})
