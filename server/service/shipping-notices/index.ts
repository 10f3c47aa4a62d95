/*
 * Serves shipping notices from form to issued document. While a notice's status is in
 * SHIPPING_NOTICE_OPEN, its copies of other records are worked out afresh on each single read.
 * Submission checks the contract and stores those copies, and approval checks the contract once
 * more before the document is issued. A rejected or withdrawn notice goes back to the fresh
 * copies.
 */
import { APPROVAL } from '@common/approval'
import { SHIPPING_NOTICE, SHIPPING_NOTICE_OPEN } from '@common/shipping-notice'
import { defineApproval } from '../approvals/rule'
import { contracts } from '../contracts/records'
import type { Area } from '../core/area'
import { follow } from '../core/kind'
import { filterText, listPage, resource } from '../core/resource'
import { get, open } from '../core/route'
import { DOCUMENT_PATH, issueDocument, showDocument } from './document'
import { checkContract, currentCopies, keepContractCode, readNotice } from './forms'
import { NOTICE_PATH as PATH, noticeFlow, shippingNotices } from './records'
import { seedShippingNotices } from './seed'

const { draft, inApproval, approved, rejected } = SHIPPING_NOTICE

/**
 * A shipping notice follows its plan's lines, without their prices, until it is submitted. Its approval
 * makes it a PDF, at an address that only those who were given it can open.
 */
export const shippingNoticesArea: Area = {
  name: 'shipping-notices',
  routes: [
    get(`${PATH}/list`, (call) =>
      listPage(call, shippingNotices, {
        firm: call.firmId,
        search: filterText(call.input.searchValue),
      }),
    ),
    ...resource(PATH, shippingNotices, {
      // The copies are laid over the answer only and nothing is stored here. For any other status
      // the condition is false, and spreading false adds nothing, so the stored values show.
      getVisible: (notice, call) => ({
        ...notice,
        ...(SHIPPING_NOTICE_OPEN.includes(notice.status) && currentCopies(call, notice)),
      }),
      // Status and viewUrl stand after the spread, so they win over anything of those names in the
      // form.
      add: (call) => ({ ...readNotice(call), status: draft, viewUrl: null }),
      remove: (notice, call) => noticeFlow.check(call, notice, 'remove'),
    }),
    open.get(`${DOCUMENT_PATH}/:key`, showDocument),
  ],
  dictionaries: {
    steel_shippingnotice_status: [
      [draft, '待提交', 'primary'],
      [inApproval, '审批中', 'warning'],
      [approved, '审批通过', 'success'],
      [rejected, '已驳回', 'danger'],
    ],
  },
  approvals: [
    defineApproval({
      type: APPROVAL.shippingNotice,
      kind: shippingNotices,
      by: 'firm',
      submittedFrom: SHIPPING_NOTICE_OPEN,
      running: inApproval,
      approved,
      rejected,
      withdrawn: draft,
      summary: ({ toEntName }) => ({ customer: toEntName }),
      // Once the status is inApproval, reads no longer refresh the copies, so they have to be
      // stored now.
      onSubmitted(call, notice) {
        checkContract(call, notice)
        shippingNotices.update(call, notice, currentCopies(call, notice))
      },
      // The contract may have been dropped since submission. A throw here comes before any
      // document exists.
      onApproved(call, notice) {
        checkContract(call, notice)
        issueDocument(call, notice)
      },
    }),
  ],
  follows: [follow(contracts, keepContractCode)],
  seed: seedShippingNotices,
}
