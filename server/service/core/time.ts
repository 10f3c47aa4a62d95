import { timestamp } from '@common/days'

export const MINUTE = 60_000
export const HOUR = 60 * MINUTE
export const DAY = 24 * HOUR

export const timeAgo = (milliseconds: number) => timestamp(new Date(Date.now() - milliseconds))
