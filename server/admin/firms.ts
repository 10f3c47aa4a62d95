/*
 * Corrects what is stored about a certified firm, and changes who belongs to it and who approves
 * its records. Each entry of the table is called with trimmed, non-empty values whose number
 * already fits its `takes`, so it checks only what they mean. It first turns the typed words into
 * a firm and people, then refuses what does not fit, and then writes. The runner wraps an entry in
 * one transaction unless it is marked `isLong`. Only `member remove` is, and it stores its work in
 * several transactions that a second run can complete.
 */
import { fullAddress } from '@common/address'
import { BUSINESS_RECORD } from '@common/approval'
import { plainTaxNumber } from '@common/company'
import { isYes } from '@common/flag'
import { addMember, firms, removeMember, type Firm } from '../service/account/people'
import { abandonedSteps, withdrawAbandoned } from '../service/approvals/ending'
import { decidersOf, templates } from '../service/approvals/templates'
import { isTaxNumber } from '../service/certification/licence'
import type { Context } from '../service/core/call'
import { refuse } from '../service/core/reply'
import { leaveConversations } from '../service/messages/groups'
import { certifiedFirm, memberWith, nameOf, personWith, type Command } from './command'
import { handingOver } from './handover'
import { inParts } from './parts'

/** Another firm's name or number would lead its orders here. */
function checkFree(context: Context, firm: Firm, particulars: Partial<Firm>) {
  // The firm itself is passed over, so typing the name or number it already has is no clash.
  // Callers give a single particular, and it has to match in the form in which it is stored.
  const bearer = firms.all(context, particulars).find(({ id }) => id !== firm.id)
  if (bearer) refuse(`${bearer.entName} (${bearer.qualificationNum}) has it already.`)
}

/**
 * Two words are looked up before one, so `member remove ...` finds the longer key, while `member`
 * followed by a firm's name finds the shorter.
 */
export const FIRM_COMMANDS: Record<string, Command> = {
  'company name': {
    takes: ['FIRM', 'NAME'],
    does: "Corrects the firm's name.",
    example: 'company name 91330109MA2KS00044 杭州远岚建材有限公司',
    // The check and the update share the runner's transaction, so no other firm can take the name
    // between them.
    run(context, named, entName) {
      const firm = certifiedFirm(context, named)
      checkFree(context, firm, { entName })
      firms.update(context, firm, { entName })
      return `${firm.entName} is now called ${entName}.`
    },
  },

  'company number': {
    takes: ['FIRM', 'TAX_NUMBER'],
    does: "Corrects the firm's tax number. Partners find the firm by it.",
    example: 'company number 杭州远岚建材有限公司 91330109MA2KS00044',
    run(context, named, typed) {
      const firm = certifiedFirm(context, named)
      // Made plain first, so that the format check, the search for another bearer and the stored
      // value all use the same form.
      const qualificationNum = plainTaxNumber(typed)
      if (!isTaxNumber(qualificationNum)) refuse('TAX_NUMBER must be 18 characters, or 15 digits.')
      checkFree(context, firm, { qualificationNum })
      firms.update(context, firm, { qualificationNum })
      return `${firm.entName} now has the tax number ${qualificationNum}.`
    },
  },

  'company phone': {
    takes: ['FIRM', 'PHONE'],
    does: "Corrects the firm's telephone, which its contracts name.",
    example: 'company phone 杭州远岚建材有限公司 0571-82000004',
    run(context, named, tel) {
      const firm = certifiedFirm(context, named)
      // Takes 5 to 20 digits, plus signs, brackets, spaces and hyphens: 0571-82000004 has 13
      // characters and passes, while a number with a letter in it is refused.
      if (!/^[\d+() -]{5,20}$/.test(tel)) refuse('PHONE must be a telephone number.')
      firms.update(context, firm, { tel })
      return `${firm.entName} now has the telephone ${tel}.`
    },
  },

  'company head': {
    takes: ['FIRM', 'NAME'],
    does: "Corrects the name of the firm's legal representative, who approves its records.",
    example: 'company head 杭州远岚建材有限公司 孙晓',
    run(context, named, corporateName) {
      const firm = certifiedFirm(context, named)
      firms.update(context, firm, { corporateName })
      const ofBusiness = { firm: firm.id, taskFrom: BUSINESS_RECORD }
      // Either named approvers or a template for business records is enough to leave the advice
      // out. An empty list of approvers counts as none.
      const areNamed = firm.approvers?.length || templates.count(context, ofBusiness)
      // Asked after the update, so that the answer can depend on the new name. Without any
      // decider, the advice is left out too.
      const [head] = decidersOf(context, firm.id)
      const advice = areNamed || !head ? '' : ` ${nameOf(head)} approves its records.`
      return `The legal representative of ${firm.entName} is now ${corporateName}.${advice}`
    },
  },

  address: {
    takes: ['FIRM', 'PROVINCE', 'CITY', 'DISTRICT', 'STREET'],
    does: "Sets the firm's own address, which its new contracts and invoice applications name.",
    example: 'address 杭州远岚建材有限公司 浙江省 杭州市 萧山区 市心北路108号',
    run(context, named, province, city, district, address) {
      const firm = certifiedFirm(context, named)
      // The four parts are stored apart. They are joined only for the answer.
      firms.update(context, firm, { province, city, district, address })
      return `${firm.entName} is now at ${fullAddress(province, city, district, address)}.`
    },
  },

  member: {
    takes: ['FIRM', 'PHONE'],
    does: 'Makes a person a member of the firm. They register in the app first, with their own password.',
    example: 'member 杭州远岚建材有限公司 13600000002',
    run(context, named, phone) {
      const firm = certifiedFirm(context, named)
      const user = personWith(context, phone)
      if (user.firmIds.includes(firm.id)) {
        refuse(`${nameOf(user)} is a member of ${firm.entName} already.`)
      }
      addMember(context, firm.id, user)
      // Lacking certification does not keep anybody from being added; it only lengthens the
      // answer.
      const advice = isYes(user.isAuth) ? '' : ' They can work once they are certified in the app.'
      return `${nameOf(user)} is now a member of ${firm.entName}.${advice}`
    },
  },

  'member remove': {
    takes: ['FIRM', 'PHONE', 'COLLEAGUES_PHONE'],
    does: 'Takes a person out of the firm. A colleague takes over what they have recorded; what waits for their approval is withdrawn.',
    example: 'member remove 杭州远岚建材有限公司 13600000002 13600000001',
    isLong: true,
    run(context, named, phone, successorsPhone) {
      const firm = certifiedFirm(context, named)
      const successor = memberWith(context, firm, successorsPhone)
      // Looked up as a person and not as a member, unlike the successor: on a second run they have
      // left the firm already, and must still be found.
      const user = personWith(context, phone)
      // Compares the people found, not the phones typed. Handing records to the leaver would leave
      // them where they are.
      if (successor.id === user.id) refuse('COLLEAGUES_PHONE must be that of another member.')

      // First of all, so that nobody submits anything to them meanwhile.
      const isMember = user.firmIds.includes(firm.id)
      if (isMember) {
        // Both or neither: a second run skips this block once the membership is gone, so
        // conversations left out here would never be caught up on.
        context.store.transaction(() => {
          removeMember(context, firm.id, user)
          leaveConversations(context, firm.id, user)
        })
      }
      // Nothing is changed yet. This and the withdrawals are lists of functions, which `inParts`
      // calls below, so the refusal in between still comes before any of that work.
      const records = handingOver(context, firm, user, successor)
      const steps = abandonedSteps(context, { firm: firm.id, handler: user.id })
      const withdrawals = steps.map((step) => () => withdrawAbandoned(context, step))
      // Somebody who has left already may have left something behind, if the command was cut off.
      if (!isMember && !records.length && !steps.length) {
        refuse(`${nameOf(user)} is no member of ${firm.entName}, and has left nothing there.`)
      }
      // The records go first: the successor hears of what is withdrawn.
      inParts(context, [...records, ...withdrawals])
      // Meanwhile colleagues have gone on, and what follows from a record gets that one's handler.
      inParts(context, handingOver(context, firm, user, successor))

      // One application can have several abandoned steps. Steps of the applications 7, 7 and 9
      // count as 2 records.
      const count = new Set(steps.map(({ applicationId }) => applicationId)).size
      const advice = count
        ? ` ${count} records that waited for their approval are withdrawn, for whoever submitted them to submit them anew.`
        : ''
      return `${nameOf(user)} is no longer a member of ${firm.entName}. ${nameOf(successor)} has taken over their records.${advice}`
    },
  },

  approver: {
    takes: ['FIRM', 'PHONE...'],
    does: 'Names those who approve the records of the firm. Whoever submits one chooses among them.',
    example: 'approver 杭州远岚建材有限公司 13600000001 13600000002',
    // At least one phone is needed, as `takes` has two required values, so the list cannot be
    // emptied here.
    run(context, named, ...phones) {
      const firm = certifiedFirm(context, named)
      const people = phones.map((phone) => memberWith(context, firm, phone))
      // Everybody is checked before the update, so one uncertified person leaves the old list as
      // it was.
      for (const user of people) {
        if (!isYes(user.isAuth)) refuse(`${nameOf(user)} must be certified in the app first.`)
      }
      // Replaces the whole list: whoever was named before and is not typed again no longer stands
      // in it.
      firms.update(context, firm, { approvers: people.map(({ id }) => id) })
      return `The records of ${firm.entName} are now approved by ${people.map(nameOf).join(' or ')}.`
    },
  },
}
