/** The contract or order is another firm's, which has pushed it to ours. */
export const isPushedToUs = ({ source }: { source: number }) => Number(source) === 1
