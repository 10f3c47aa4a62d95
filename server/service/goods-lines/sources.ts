import { goodsName, type GoodsNames } from '@common/goods-line'
import { OUTDATED } from '@common/protocol'
import type { OpenCall } from '../core/call'
import { refuse } from '../core/reply'
import { isOutdated } from '../core/saves'
import { lineKind } from './lines'

// A form may begin with the lines of another record: that of an order or a plan with a sales contract's,
// that of a price check with a plan's. Each line has saves of its own, so that such a form is refused for
// the lines that it holds, and not for all else that changes on that record.

/** For the reply that such a form reads. */
export function tellLines<View extends { itemList: { id: number | null }[] }>(
  call: OpenCall,
  view: View,
): View {
  for (const { id } of view.itemList) if (id) call.subjects.add(id)
  return view
}

/** `lines` are as the form holds them, with the ids that they have on the record `source`. */
export function checkSources(
  call: OpenCall,
  lines: (GoodsNames & { id: number | null })[],
  source: string,
) {
  const hasChanged = (id: number) => !lineKind().find(call, id) || isOutdated(call, id)
  const changed = lines.filter(({ id }) => id !== null && id in call.seen && hasChanged(id))
  if (!changed.length) return
  const names = new Set(changed.map(goodsName))
  const advice = '请删除该产品，或重新打开后再操作'
  refuse(`${source}中的${[...names].join('、')}已有变动，${advice}`, OUTDATED)
}
