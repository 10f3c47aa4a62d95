/*
 * Lets a firm keep approval templates for office forms: a name, a type of form and a chain of
 * people. They lie in the same store as the templates of business records, so listing filters on
 * `taskFrom`, and reading, changing and deleting one go through `ownTemplate`.
 */
import { z } from 'zod'
import { OFFICE_FORM } from '@common/approval'
import type { OfficeTemplate } from '@common/office'
import { templateChecks } from '@common/office-forms'
import { checkedChain } from '../approvals/engine'
import { showTemplate, templates, type Template } from '../approvals/templates'
import type { Call } from '../core/call'
import type { Dictionary } from '../core/dictionary'
import { field, insist, parse } from '../core/fields'
import { refuse } from '../core/reply'
import { listPage } from '../core/resource'
import { del, get, post, put } from '../core/route'
import { readChain } from './forms'
import { officeOf, OFFICES } from './records'

const PATH = '/oa/oa/approvaltemplate'

export const FORM_TYPES: Dictionary = OFFICES.map(({ type, forms }) => [type, forms.label])

const body = z.object({ name: field.text, typeId: field.id })

/**
 * The type is looked up before the checks, which get undefined for an unknown one. The assertion
 * on `office` below relies on them to refuse that case.
 */
function readTemplate(call: Call) {
  const { name, typeId } = parse(body, call.input)
  const office = OFFICES.find(({ type }) => type === typeId)
  const chain = readChain(call)
  insist(templateChecks(name, office, chain.levels.length))
  return { name, taskFrom: OFFICE_FORM, examineType: office!.type, ...checkedChain(call, chain) }
}

/** The templates of business records are stored alike, and are out of these routes' reach. */
function ownTemplate(call: Call, id: unknown) {
  const template = templates.own(call, id)
  return template.taskFrom === OFFICE_FORM ? template : refuse('审批模板不存在或无权查看')
}

/**
 * The store calls the form's type `examineType`; the pages know it as `typeId`, the name under
 * which `readTemplate` takes it in.
 */
const view = (call: Call, template: Template): OfficeTemplate => ({
  ...showTemplate(call, template),
  typeId: template.examineType,
  typeName: officeOf(template.examineType).forms.label,
  createTime: template.createTime,
})

export const templateRoutes = [
  get('/oa/oa/config/templist/oa', (call) => {
    // Without `taskFrom` the firm's business templates would be listed too.
    const scope = { firm: call.firmId, taskFrom: OFFICE_FORM }
    return listPage(call, templates, scope, {
      isEdited: true,
      row: (template) => view(call, template),
    })
  }),
  get(`${PATH}/:id`, (call) => view(call, ownTemplate(call, call.path.id))),
  post(`${PATH}/addoa`, (call) => ({ id: templates.create(call, readTemplate(call)).id })),
  put(PATH, (call) => {
    // Arguments are evaluated in order, so a template out of reach is refused before the rest of
    // the body is read.
    templates.update(call, ownTemplate(call, call.input.id), readTemplate(call))
  }),
  del(`${PATH}/:id`, (call) => templates.remove(call, ownTemplate(call, call.path.id))),
]
