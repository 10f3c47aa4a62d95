/**
 * What to tell whoever opens a paper with this text. The fonts that PDF readers bring along lack the
 * rarest Chinese characters, as in some names, and leave a gap for them.
 */
export function writeByHand(text: string) {
  const rare = text.match(/(?=[\u{10000}-\u{10ffff}])\p{Script=Han}/gu)
  return rare ? `文件中如缺少“${[...new Set(rare)].join('')}”，请手写补上` : ''
}
