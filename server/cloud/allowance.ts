import { today } from '@common/days'
import { refuse } from '../service/core/reply'

const DAILY_GIGABYTES = 1

/** What each person has stored today, in bytes. It is kept in memory: a restart begins anew. */
export class Allowance {
  private day = ''
  private readonly used = new Map<number, number>()

  /** Counts bytes as they arrive, or takes them back where `bytes` is negative. */
  spend(userId: number, bytes: number) {
    if (this.day !== today()) this.used.clear()
    this.day = today()
    const used = Math.max(0, (this.used.get(userId) ?? 0) + bytes)
    if (used > DAILY_GIGABYTES * 1024 ** 3) refuse(`每人每天最多上传${DAILY_GIGABYTES}GB文件`, 413)
    this.used.set(userId, used)
  }
}
