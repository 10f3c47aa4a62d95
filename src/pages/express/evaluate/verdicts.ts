const VERDICTS = ['很不满意', '不满意', '一般', '满意', '很满意']

/** Undefined for a rating without stars. */
export const verdictOf = (stars: number): string | undefined => VERDICTS[stars - 1]
