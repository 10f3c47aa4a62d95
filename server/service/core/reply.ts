import { ALREADY_DONE } from '@common/protocol'

/** Ends a call with a message for the user; whatever the call had written is rolled back. */
export class Refusal extends Error {
  constructor(
    message: string,
    readonly code = 500,
  ) {
    super(message)
  }
}

export function refuse(message: string, code?: number): never {
  throw new Refusal(message, code)
}

/** A reply body that goes out as it stands. Any other result of a handler becomes `data`. */
export class Reply {
  constructor(readonly body: unknown) {}
}

/** Success with fields at the top level, beside `code`. */
export const topLevel = (fields: object) => new Reply({ code: 200, msg: '操作成功', ...fields })

export const rowsReply = (rows: unknown[], total = rows.length) => topLevel({ rows, total })

export const bareList = (rows: unknown[]) => new Reply(rows)

/** The answer to a call that is not carried out, since it or an earlier one of its form was. */
export const alreadyDone = (
  first: unknown,
  msg = '上次提交已经成功，这次的内容没有保存。请查看已保存的内容，需要时在那里修改。',
) => ({ code: ALREADY_DONE, msg, first })
