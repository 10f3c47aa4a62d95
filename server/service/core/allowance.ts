import { today } from '@common/days'
import { refuse } from './reply'

/** What each person has stored today, in bytes. It is kept in memory: a restart begins anew. */
export class Allowance {
  private day = ''
  private readonly used = new Map<number, number>()

  constructor(
    private readonly megabytes: number,
    private readonly refusal: string,
  ) {}

  /** Counts bytes as they arrive, or takes them back where `bytes` is negative. */
  spend(userId: number, bytes: number) {
    if (this.day !== today()) this.used.clear()
    this.day = today()
    const used = Math.max(0, (this.used.get(userId) ?? 0) + bytes)
    if (used > this.megabytes * 1024 ** 2) refuse(this.refusal, 413)
    this.used.set(userId, used)
  }
}
