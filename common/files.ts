/** A record keeps a set of attachments as one text: their addresses, joined by ",". */
export const splitFiles = (joined?: string | null) => (joined ?? '').split(',').filter(Boolean)
