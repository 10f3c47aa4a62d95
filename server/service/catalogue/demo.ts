/** The names of a goods line, from "name material model origin". */
export function goodsNamed(text: string) {
  const [goodsCate, goodsMaterial, goodsSpec, goodsSteelmill] = text.split(' ')
  return { goodsCate, goodsMaterial, goodsSpec, goodsSteelmill }
}
