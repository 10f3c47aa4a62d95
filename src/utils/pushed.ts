import { isYes } from '@common/flag'

/** The contract or order is another firm's, which has pushed it to ours. */
export const isPushedToUs = ({ source }: { source: number }) => isYes(source)
