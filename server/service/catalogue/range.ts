import type { Sku } from '@common/catalogue'
import type { Context } from '../core/call'
import type { Kind, Stamps, Stored } from '../core/kind'
import { breeds, materials, mills, models, skus } from './records'

/** Each breed comes in every one of its materials and models. */
// prettier-ignore
const RANGE = [
  ['建筑钢材', '螺纹钢', '热轧带肋钢筋', 'HRB400E HRB400 HRB500E', 'Φ12 Φ14 Φ16 Φ18 Φ20 Φ22 Φ25 Φ28 Φ32'],
  ['建筑钢材', '盘螺', '热轧带肋盘卷', 'HRB400E HRB400 HRB500E', 'Φ6 Φ8 Φ10 Φ12'],
  ['建筑钢材', '线材', '高速线材', 'HPB300 Q195 Q235B', 'Φ6 Φ8 Φ10 Φ12'],
  ['板材', '热轧卷板', '热轧宽钢带', 'Q235B Q355B SPHC', '3.0×1250 4.75×1500 5.75×1500 7.75×1500 9.75×1500 11.75×1500'],
  ['板材', '中厚板', '热轧中厚钢板', 'Q235B Q355B Q345R 45#', '10×2000 12×2000 16×2200 20×2200 25×2500 30×2500'],
  ['板材', '冷轧卷板', '冷轧薄钢带', 'SPCC DC01', '0.8×1250 1.0×1250 1.2×1250 1.5×1250 2.0×1250'],
  ['板材', '镀锌卷板', '热镀锌钢带', 'DX51D+Z SGCC', '0.8×1250 1.0×1250 1.2×1250 1.5×1250 2.0×1250'],
  ['型材', 'H型钢', '热轧H型钢', 'Q235B Q355B', '200×100 200×200 250×250 300×150 300×300 400×200 500×200'],
  ['型材', '工字钢', '热轧工字钢', 'Q235B Q355B', '12# 14# 16# 18# 20#a 25#a'],
  ['型材', '槽钢', '热轧槽钢', 'Q235B Q355B', '8# 10# 12# 14#a 16#a 20#a'],
  ['型材', '角钢', '热轧等边角钢', 'Q235B Q355B', '40×4 50×5 63×6 75×8 100×10'],
  ['优特钢', '圆钢', '热轧圆钢', 'Q235B 45# 40Cr 20CrMnTi', 'Φ16 Φ20 Φ25 Φ32 Φ50 Φ80'],
  ['管材', '焊管', '直缝焊接钢管', 'Q195 Q235B', 'DN25 DN40 DN50 DN80 DN100'],
  ['管材', '无缝管', '热轧无缝钢管', '20# 45# Q355B', 'Φ57×3.5 Φ89×4 Φ108×4.5 Φ159×6 Φ219×8'],
]

// prettier-ignore
const ORIGINS = [
  '北辰钢铁', '澜江钢铁', '云岭特钢', '东屿钢铁', '燕栖钢铁', '青岚钢铁', '临泽钢铁',
  '苍梧岭钢铁', '海岳特钢', '汾麓钢铁', '皖澜钢铁', '辽岚钢铁', '岭川管业', '沅泽板材',
]

const skuKey = (sku: { breedId: number; materialId: number; modelId: number }) =>
  [sku.breedId, sku.materialId, sku.modelId].join()

/** Stores each name once, however many breeds share it, and answers its id. */
function idsOf<Fields extends { name: string }>(context: Context, kind: Kind<Fields>) {
  const ids = new Map(kind.all(context).map(({ name, id }) => [name, id]))
  return (fields: Fields) => {
    if (!ids.has(fields.name)) ids.set(fields.name, kind.insert(context, fields).id)
    return ids.get(fields.name)!
  }
}

type ItemNames = Pick<Sku, 'cateTwoName' | 'breedName' | 'materialName' | 'modelName'> & {
  /** The category, which counts only for a new breed. */
  parentName: string
}

/** Adds those of the items that the catalogue lacks, and answers how many that were. */
export function addItems(context: Context, named: ItemNames[]) {
  const breedIdOf = idsOf(context, breeds)
  const materialIdOf = idsOf(context, materials)
  const modelIdOf = idsOf(context, models)
  const stored = new Set(skus.all(context).map(skuKey))

  const items = named
    .map(({ parentName, ...names }) => ({
      ...names,
      breedId: breedIdOf({ name: names.breedName, parentName }),
      materialId: materialIdOf({ name: names.materialName }),
      modelId: modelIdOf({ name: names.modelName }),
      projectId: null,
    }))
    .filter((item) => !stored.has(skuKey(item)))
  // They are listed newest first, so what is traded most goes in last.
  for (const item of items.reverse()) skus.insert(context, item)
  return items.length
}

/** Whether all origins are those that every new database has. */
export const hasOnlyFirstOrigins = (context: Context) =>
  mills.all(context).every(({ name }) => ORIGINS.includes(name))

/** Takes an item away, and the names that no other item has. */
export function removeItem(context: Context, item: Stored<Omit<Sku, keyof Stamps>>) {
  skus.remove(context, item)
  const { breedId, materialId, modelId } = item
  if (!skus.count(context, { breedId })) breeds.remove(context, { id: breedId })
  if (!skus.count(context, { materialId })) materials.remove(context, { id: materialId })
  if (!skus.count(context, { modelId })) models.remove(context, { id: modelId })
}

/** Fills an empty catalogue; what somebody has removed from one stays away. */
export function fillCatalogue(context: Context) {
  if (!mills.count(context)) {
    for (const name of [...ORIGINS].reverse()) mills.insert(context, { name })
  }
  if (skus.count(context)) return
  const items = RANGE.flatMap(([parentName, breedName, cateTwoName, materialNames, modelNames]) =>
    materialNames
      .split(' ')
      .flatMap((materialName) =>
        modelNames
          .split(' ')
          .map((modelName) => ({ parentName, breedName, cateTwoName, materialName, modelName })),
      ),
  )
  addItems(context, items)
}
