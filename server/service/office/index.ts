import { OFFICE, OFFICE_STATES } from '@common/office'
import { submitWithChain } from '../approvals/engine'
import { isInvolved } from '../approvals/records'
import type { Area } from '../core/area'
import { refuse } from '../core/reply'
import { listPage, resource } from '../core/resource'
import { get } from '../core/route'
import { CHOICES } from './choices'
import { readChain, readForm } from './forms'
import { OFFICES, taskOf, type Office } from './records'
import { seedOffice } from './seed'
import { listTasks } from './tasks'
import { FORM_TYPES, templateRoutes } from './templates'
import { formRow, formView } from './views'

const formRoutes = (office: Office) => [
  get(`${office.path}/listUserId`, (call) =>
    listPage(call, office.forms, { firm: call.firmId, handler: call.user.id }, { row: formRow }),
  ),
  ...resource(office.path, office.forms, {
    getVisible(form, call) {
      if (!isInvolved(call, taskOf(office, form))) refuse(`${office.forms.label}不存在或无权查看`)
      return formView(call, office, form)
    },
    add: (call) => ({ ...readForm(call, office), status: OFFICE.unsubmitted }),
    update(form, call) {
      office.flow.check(call, form, 'edit')
      return readForm(call, office)
    },
    saved: (form, call) => submitWithChain(call, taskOf(office, form), readChain(call)),
  }),
]

/**
 * The invoice, payment, expense and seal requests of the staff, and their templates. All four are
 * one machine: `common/office-forms.ts` lists the fields of each, and the service and the pages
 * follow it. Saving a form submits it to the colleagues that its body names; a template only fills
 * them in, and the newest comes first.
 */
export const officeArea: Area = {
  name: 'office',
  routes: [
    ...OFFICES.flatMap(formRoutes),
    ...templateRoutes,
    get('/oa/oa/task/listAppWait', listTasks),
  ],
  approvals: OFFICES.map((office) => office.approval),
  dictionaries: { ...CHOICES, oa_forms_type: FORM_TYPES, oa_approve_status: OFFICE_STATES },
  seed: seedOffice,
}
