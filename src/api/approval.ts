import { list, post, type Id, type ListQuery } from './request'

/** `taskFrom`: what an approval is about, and so which numbers its type is one of. */
export const BUSINESS_RECORD = 1
export const OFFICE_FORM = 2

export interface Approver {
  sysUserId: number
  sysUserName: string
  sysUserAvatar: string
}

export interface ApprovalTemplate {
  id: number
  name: string
  /** The levels, in the order in which they decide. */
  blockList: { appprovalUserList: Approver[] }[]
  ccUserList: Approver[]
}

/** One person's step on one record: a row of the to-do list. */
export interface ExamineWait {
  id: number
  typeStr: string
  /** Of the dictionary "examine_wait_status". */
  status: number
  bissinessUserName: string
  createTime: string
  taskFrom: number
  examineType: number
  bissinessId: Id
}

export interface TimelineEntry extends Approver {
  /** 2 submitted, 3 waiting, 4 approved, 5 rejected, 7 rejected by another, 8 and 9 withdrawn. */
  showType: number
  content?: string
  /** The opinion, or the reason of a modification request. */
  bissinessContent?: string
  updateTime?: string
}

/** One submission of a record and what became of it. */
export interface TimelineApplication {
  /** 1 running, 2 approved, 3 rejected. */
  status: number
  newlist: TimelineEntry[]
  list: TimelineEntry[][]
  cclist?: Approver[]
}

interface Task {
  taskFrom: number
  examineType: Id
  bissinessId: Id
}

export interface Decision {
  taskFrom: number
  waitId: number
  text: string
  /** 1 where a modification approval is adopted. */
  recall?: number
}

interface Withdrawal {
  bissType: number
  bissId: Id
}

export const getApprovalByBis = (body: { taskFrom: number; typeId: Id }) =>
  post<{ temp: ApprovalTemplate[] }>('/oa/oa/config/getApprovalByBis', body)

export const submitTask = (body: Task & { approvalTempId: number }) =>
  post('/oa/oa/task/submitTask', body)

export const hasExamineWait = (body: Task) =>
  post<{ waitId?: number | null } | undefined>('/oa/oa/task/hasExamineWait', body)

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

export const getWorkTimeline = (body: { id: Id; type: number }) =>
  post<TimelineApplication[]>('/steel/steel/common/getWorkTimeline', body)
