import type { Area } from '../core/area'
import type { Kind, Stored } from '../core/kind'
import { rowsReply } from '../core/reply'
import { listPage } from '../core/resource'
import { get } from '../core/route'
import { fillCatalogue } from './range'
import { breeds, materials, mills, models, skus } from './records'

/** A list that is short enough to be answered whole, in the catalogue's own order. */
const menu = <Fields extends object>(
  path: string,
  kind: Kind<Fields>,
  row: (record: Stored<Fields>) => object = (record) => record,
) => get(path, (call) => rowsReply(kind.all(call).map(row)))

/** The goods that lines can name, and where they are made. All firms share them. */
export const catalogueArea: Area = {
  name: 'catalogue',
  routes: [
    menu('/system/sku/breed/list', breeds, ({ id, name }) => ({ breedId: id, breedName: name })),
    menu('/system/sku/material/list', materials, ({ id, name }) => ({
      materialId: id,
      materialName: name,
    })),
    menu('/system/sku/specmodel/list', models, ({ id, name }) => ({
      modelId: id,
      modelName: name,
    })),
    get('/system/sku/sku/list', (call) =>
      listPage(call, skus, { anyFirm: true }, { equal: ['breedId', 'materialId', 'modelId'] }),
    ),
    get('/system/product/goodssteelmill/list', (call) =>
      listPage(call, mills, { anyFirm: true }, { contain: ['name'] }),
    ),

    // The older catalogue: the same goods under other field names.
    get('/system/product/goodscate/list', (call) =>
      call.input.pageSize ? listPage(call, breeds, { anyFirm: true }) : rowsReply(breeds.all(call)),
    ),
    get('/system/product/goodsmaterial/list', (call) =>
      listPage(call, materials, { anyFirm: true }, { contain: ['name'] }),
    ),
    menu('/system/product/goodsspec/list', models),
    get('/system/product/goodssku/list', (call) =>
      listPage(
        call,
        skus,
        { anyFirm: true },
        { row: (sku) => ({ ...sku, cateName: sku.breedName, specName: sku.modelName }) },
      ),
    ),
  ],
  reference: fillCatalogue,
}
