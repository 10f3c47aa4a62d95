import { PRICE_PARTS, withSalesFigures, type SalesLine } from '@common/sales-line'

/** A part that was emptied counts 0; one that never came does not. */
export const hasAllTerms = (line: SalesLine) =>
  line.statementWeight != null && PRICE_PARTS.every((part) => line[part] != null)

/** The line as it is shown and sent. While a term is missing it keeps the figures that it came with. */
export const recomputed = <Line extends SalesLine>(line: Line): Line =>
  hasAllTerms(line) ? withSalesFigures(line) : line
