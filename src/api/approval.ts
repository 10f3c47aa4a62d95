/*
 * Calls to submit a record for approval, decide on it, withdraw it and follow its progress. A task
 * is known by `taskFrom`, `examineType` and `bissinessId` together, whereas a withdrawal has
 * `bissType` and `bissId`. These spellings are what is sent, so they can't be corrected here
 * alone.
 */
import type { ApprovalTemplate, Decision, ExamineWait, TimelineSubmission } from '@common/approval'
import type { Id, ListQuery } from '@common/protocol'
import { list, post, readByPost } from './request'
import { withLists } from './with-lists'

interface Task {
  taskFrom: number
  examineType: Id
  bissinessId: Id
}

interface Withdrawal {
  bissType: number
  bissId: Id
}

/**
 * The sample is nested: `temp` is a list, and each template in it has two lists of its own.
 */
export const getApprovalByBis = (body: { taskFrom: number; typeId: Id }) =>
  withLists(readByPost<{ temp: ApprovalTemplate[] }>('/oa/oa/config/getApprovalByBis', body), {
    temp: [{ blockList: [], ccUserList: [] }],
  })

export const submitTask = (body: Task & { approvalTempId: number }) =>
  post('/oa/oa/task/submitTask', body)

/**
 * Both the whole answer and its `waitId` may be missing, so callers need `?.` to read it.
 */
export const hasExamineWait = (body: Task) =>
  readByPost<{ waitId?: number | null } | undefined>('/oa/oa/task/hasExamineWait', body)

export const examineAdopt = (body: Decision) => post('/oa/oa/task/adoptTask', body)

export const examineReject = (body: Decision) => post('/oa/oa/task/rejectTask', body)

export const approvalRevoke = (body: Withdrawal & { taskFrom: number }) =>
  post('/oa/oa/task/cancelTask', body)

/** Withdraws a price check. */
export const examineCancel = (body: Withdrawal) =>
  post('/steel/steel/approvalconfig/approvalCancel', body)

/** Asks for leave to modify an approved record. */
export const handleSubmitCancle = (body: Task & { examineText: string }) =>
  post('/oa/oa/task/submitTaskBack', body)

export const listExaminewait = (query: ListQuery) =>
  list<ExamineWait>('/oa/oa/examinewait/list', query)

/**
 * The answer is itself a list, so the sample is an array and not an object.
 */
export const getWorkTimeline = (body: { id: Id; type: number }) =>
  withLists(readByPost<TimelineSubmission[]>('/steel/steel/common/getWorkTimeline', body), [
    { newlist: [], list: [] },
  ])
