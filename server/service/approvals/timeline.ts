/*
 * Turns a submission and its steps into what the app shows, in two shapes: the timeline of a
 * record, and a round of an office form. Both walk the steps once, sending those without a level
 * to the copies and grouping the others by level, with `stepEntry` building the part they have in
 * common.
 */
import {
  TIMELINE_ENTRY,
  VERDICT,
  type TimelineSubmission,
  type TimelineEntry,
} from '@common/approval'
import type { OfficeRound } from '@common/office'
import type { Context } from '../core/call'
import { STEP, stepsOf, type Submission, type Step } from './records'
import { approver } from './templates'

/**
 * A step whose turn has not come looks the same as one that can be decided now.
 */
const SHOW_TYPES: Record<number, number> = {
  [STEP.queued]: TIMELINE_ENTRY.waiting,
  [STEP.waiting]: TIMELINE_ENTRY.waiting,
  [STEP.adopted]: TIMELINE_ENTRY.adopted,
  [STEP.rejected]: TIMELINE_ENTRY.rejected,
  [STEP.rejectedByAnother]: TIMELINE_ENTRY.rejectedByAnother,
  [STEP.withdrawn]: TIMELINE_ENTRY.stepWithdrawn,
}

function stepEntry(context: Context, step: Step): TimelineEntry {
  // The shown type also decides about the time: an entry that still waits gets none, whatever its
  // step has stored.
  const showType = SHOW_TYPES[step.status]
  return {
    ...approver(context, step.sysUserId),
    showType,
    bissinessContent: step.opinion,
    updateTime: showType === TIMELINE_ENTRY.waiting ? undefined : step.updateTime,
  }
}

export function showSubmission(context: Context, submission: Submission): TimelineSubmission {
  const { status, sysUserId, modification, withdrawnBy, createTime, updateTime } = submission
  const list: TimelineEntry[][] = []
  const cclist = []
  for (const step of stepsOf(context, submission)) {
    // Compared with `undefined`, because a level of 0 is falsy and would otherwise land among the
    // copies.
    if (step.level === undefined) cclist.push(approver(context, step.sysUserId))
    else (list[step.level] ??= []).push(stepEntry(context, step))
  }
  // Pushed only after the loop, so that it follows the highest level; earlier, it would take the
  // index of a level.
  if (withdrawnBy)
    list.push([
      { ...approver(context, withdrawnBy), showType: TIMELINE_ENTRY.withdrew, updateTime },
    ])

  const submitter = {
    ...approver(context, sysUserId),
    showType: TIMELINE_ENTRY.submitted,
    // By "审批撤回中" the app tells the reason of a modification from an opinion.
    content: modification ? '申请修改，审批撤回中' : '发起申请',
    bissinessContent: modification?.reason,
    updateTime: createTime,
  }
  return { status, newlist: [submitter], list, cclist }
}

/**
 * Other statuses, waiting ones among them, give an `approvalStatus` of `undefined`.
 */
const VERDICTS: Record<number, number> = {
  [STEP.adopted]: VERDICT.adopted,
  [STEP.rejected]: VERDICT.rejected,
}

/** One submission of an office form. */
export function showRound(context: Context, submission: Submission): OfficeRound {
  const list: OfficeRound['list'] = {}
  const cclist = []
  for (const step of stepsOf(context, submission)) {
    const { level, status, opinion: examineText, createTime } = step
    if (level === undefined) cclist.push({ ...approver(context, step.sysUserId), createTime })
    else {
      const entry = { ...stepEntry(context, step), approvalStatus: VERDICTS[status] }
      ;(list[level] ??= []).push({ ...entry, examineText, createTime })
    }
  }
  return { list, cclist }
}
