/*
 * Checks over the service's routes that the catalogue can be narrowed to one item and that a
 * second firm can page through it.
 */
import { expect, test } from 'vitest'
import type { Breed, Material, Sku, Specmodel } from '@common/catalogue'
import { testService } from '../testing'

const { trader, supplierTrader } = await testService()

test('name, material and model narrow the catalogue to one item', async () => {
  const breeds = await trader.get<Breed[]>('/system/sku/breed/list')
  const materials = await trader.get<Material[]>('/system/sku/material/list')
  const models = await trader.get<Specmodel[]>('/system/sku/specmodel/list')
  const wanted = {
    ...breeds.find((row) => row.breedName === '圆钢'),
    ...materials.find((row) => row.materialName === '45#'),
    ...models.find((row) => row.modelName === 'Φ20'),
  }
  // The array of one also demands that no second item matches.
  expect(await trader.get<Sku[]>('/system/sku/sku/list', wanted)).toMatchObject([wanted])
})

test.each([
  ['/system/sku/sku/list', 200],
  ['/system/product/goodssku/list', 200],
  ['/system/product/goodssteelmill/list', 10],
])('every firm pages through %s', async (path, moreThan) => {
  const { rows, total } = await supplierTrader.send('get', path, { pageNum: 2, pageSize: 5 })
  expect(total).toBeGreaterThan(moreThan)
  // Page 2 of 5 rows is positions 5 to 9 of the full list, which the trader gets by asking without
  // a page size.
  expect(rows).toEqual((await trader.get(path)).slice(5, 10))
})
