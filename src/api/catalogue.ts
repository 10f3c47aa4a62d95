/*
 * Calls for two catalogues of goods, the current one under `/system/sku` and the older one under
 * `/system/product`. The first part has typed rows, read with `list`; the further calls mostly
 * take any object and leave the answer untyped. No call depends on another or keeps anything. Some
 * functions are exported under two names, and some names that look alike reach different paths, so
 * check the path before swapping one for another.
 */
import type { Breed, Goodssku, Material, Named, Sku, Specmodel } from '@common/catalogue'
import type { Id, ListQuery } from '@common/protocol'
import { del, get, list, path, post, put, request } from './request'

export const getlistBreed = (query?: ListQuery) => list<Breed>('/system/sku/breed/list', query)
export const listMaterial = (query?: ListQuery) =>
  list<Material>('/system/sku/material/list', query)
export const listSpecmodel = () => list<Specmodel>('/system/sku/specmodel/list')
export const listSku = (query: ListQuery) => list<Sku>('/system/sku/sku/list', query)
export const listGoodssteelmill = (query: ListQuery) =>
  list<Named>('/system/product/goodssteelmill/list', query)

// The older catalogue shares its materials with the current one.
export const listGoodsmaterial = listMaterial
/**
 * Rows also carry the name of the parent, which `Named` alone doesn't promise.
 */
export const listGoodscate = (query?: ListQuery) =>
  list<Named & { parentName: string }>('/system/product/goodscate/list', query)
export const listGoodsspec = () => list<Named>('/system/product/goodsspec/list')
export const listGoodssku = (query: ListQuery) =>
  list<Goodssku>('/system/product/goodssku/list', query)

/**
 * A second name for the same function, not a copy, so a change to `listGoodscate` reaches the
 * callers of both. The same goes for the next two.
 */
export const getGoodsCateList = listGoodscate
export const getGoodsSteelmillList = listGoodssteelmill
export const getGoodsSkuList = listGoodssku
/**
 * Reads the older catalogue's own materials, whereas `listGoodsmaterial` is the current one's
 * `listMaterial`.
 */
export const getGoodsMaterialList = (query: ListQuery) =>
  list<Named>('/system/product/goodsmaterial/list', query)

// Further calls, for services that offer them.
const CURRENT = '/system/sku'
/**
 * Joined on with `+` where an id follows, so that only the id's part goes through `path`:
 * `delGoodscate(7)` asks for `/system/product/goodscate/7`.
 */
const OLDER = '/system/product'

/**
 * Belongs to neither catalogue, so its path is written out in full.
 */
export const OrderVerification = (body: object) =>
  post('/express/express/waybill/checkOrderId', body)
export const addGoodscate = (body: object) => post(`${OLDER}/goodscate`, body)
/**
 * Adding and updating share an address and differ by method. No id is in the path, so only the
 * body can say which record is meant; the other updates below work alike.
 */
export const updateGoodscate = (body: object) => put(`${OLDER}/goodscate`, body)
/**
 * Read with `get` and not `list`, and without a type, so callers have to know the shape of the
 * answer.
 */
export const listDistinctGoodscate = (query?: ListQuery) =>
  get(`${OLDER}/goodscate/distinctlist`, query)
export const listGoodsTreecate = (query?: ListQuery) => get(`${OLDER}/goodscate/treelist`, query)
export const delGoodscate = (id: Id) => del(OLDER + path`/goodscate/${id}`)
export const getGoodscate = (id: Id) => get(OLDER + path`/goodscate/${id}`)
export const addGoodsmaterial = (body: object) => post(`${OLDER}/goodsmaterial`, body)
export const updateGoodsmaterial = (body: object) => put(`${OLDER}/goodsmaterial`, body)
export const delGoodsmaterial = (id: Id) => del(OLDER + path`/goodsmaterial/${id}`)
export const getGoodsmaterial = (id: Id) => get(OLDER + path`/goodsmaterial/${id}`)
export const addGoodssku = (body: object) => post(`${OLDER}/goodssku`, body)
export const updateGoodssku = (body: object) => put(`${OLDER}/goodssku`, body)
export const getMaterialNamelist = (query?: ListQuery) =>
  get(`${OLDER}/goodssku/getMaterialNamelist`, query)
export const getSkuDownlist = (query?: ListQuery) => get(`${OLDER}/goodssku/getSkuDownlist`, query)
export const getSkuToplist = (query?: ListQuery) => get(`${OLDER}/goodssku/getSkuToplist`, query)
/**
 * One of three much alike: this and `listGoodssku` read different paths of the older catalogue,
 * and `listSku` reads the current one.
 */
export const getSkulist = (query?: ListQuery) => get(`${OLDER}/goodssku/getSkulist`, query)
export const getSpecNamelist = (query?: ListQuery) =>
  get(`${OLDER}/goodssku/getSpecNamelist`, query)
/**
 * Posts to a path below `goodssku`, while `addGoodssku` posts to `goodssku` itself and
 * `newAddGoodsSku` to the current catalogue.
 */
export const newGoodsSku = (body: object) => post(`${OLDER}/goodssku/newGoodsSku`, body)
export const delGoodssku = (id: Id) => del(OLDER + path`/goodssku/${id}`)
export const getGoodssku = (id: Id) => get(OLDER + path`/goodssku/${id}`)
export const addGoodsspec = (body: object) => post(`${OLDER}/goodsspec`, body)
export const updateGoodsspec = (body: object) => put(`${OLDER}/goodsspec`, body)
export const listDistinctGoodsspec = (query?: ListQuery) =>
  get(`${OLDER}/goodsspec/distinctlist`, query)
export const delGoodsspec = (id: Id) => del(OLDER + path`/goodsspec/${id}`)
export const getGoodsspec = (id: Id) => get(OLDER + path`/goodsspec/${id}`)
export const addGoodssteelmill = (body: object) => post(`${OLDER}/goodssteelmill`, body)
export const updateGoodssteelmill = (body: object) => put(`${OLDER}/goodssteelmill`, body)
export const listDistinctGoodssteelmill = (query?: ListQuery) =>
  get(`${OLDER}/goodssteelmill/distinctlist`, query)
export const delGoodssteelmill = (id: Id) => del(OLDER + path`/goodssteelmill/${id}`)
export const getGoodssteelmill = (id: Id) => get(OLDER + path`/goodssteelmill/${id}`)
export const addBreed = (body: object) => post(`${CURRENT}/breed`, body)
export const updateBreed = (body: object) => put(`${CURRENT}/breed`, body)
/**
 * The path ends in `lists`, where `getlistBreed` asks for `breed/list`, so the two aren't
 * interchangeable.
 */
export const listBreed = (query?: ListQuery) => get(`${CURRENT}/breed/lists`, query)
export const delBreed = (id: Id) => del(CURRENT + path`/breed/${id}`)
export const getBreed = (id: Id) => get(CURRENT + path`/breed/${id}`)
/**
 * Single materials are under `material/item`, though `listMaterial` reads `material/list`.
 */
export const addMaterial = (body: object) => post(`${CURRENT}/material/item`, body)
export const updateMaterial = (body: object) => put(`${CURRENT}/material/item`, body)
/**
 * Written out with `request` because the query goes as `params` of a post and not as its body.
 * `isReading` marks it as a read, which the method alone would not show.
 */
export const listMaterialByModelId = (query: ListQuery) =>
  request({
    url: `${CURRENT}/material/item/listMaterialByModelId`,
    method: 'post',
    isReading: true,
    params: query,
  })
export const delMaterial = (id: Id) => del(CURRENT + path`/material/item/${id}`)
export const getMaterial = (id: Id) => get(CURRENT + path`/material/item/${id}`)
export const newAddGoodsSku = (body: object) => post(`${CURRENT}/sku`, body)
export const updateSku = (body: object) => put(`${CURRENT}/sku`, body)
export const addSku = (body: object) => post(`${CURRENT}/sku/addSku`, body)
/**
 * A get in spite of its name, and it sends nothing along.
 */
export const createSku = () => get(`${CURRENT}/sku/createSku`)
export const delSku = (id: Id) => del(CURRENT + path`/sku/${id}`)
export const getSku = (id: Id) => get(CURRENT + path`/sku/${id}`)
export const addSpecmodel = (body: object) => post(`${CURRENT}/specmodel`, body)
export const updateSpecmodel = (body: object) => put(`${CURRENT}/specmodel`, body)
/**
 * The id in the path is all that is sent; there is no body.
 */
export const createSkuByModel = (id: Id) => post(CURRENT + path`/specmodel/createSkuByModel/${id}`)
export const delSpecmodel = (id: Id) => del(CURRENT + path`/specmodel/${id}`)
export const getSpecmodel = (id: Id) => get(CURRENT + path`/specmodel/${id}`)
