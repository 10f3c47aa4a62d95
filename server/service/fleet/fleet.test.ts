/*
 * Saves trucks and drivers through the fleet routes and checks what can then be read back: who is
 * bound to what, which papers survive and which saves are refused. The helpers post or put a body,
 * then find a record by plate or phone number and read its detail. Each test counts on starting
 * from the seeded records: the first two both add `PLATE` for the same carrier, which `addTruck`
 * would refuse if the plate were still there.
 */
import { expect, test } from 'vitest'
import type { Driver, DriverRow, Truck, TruckDriver, TruckRow } from '@common/fleet'
import { demoPartner } from '../partners/demo'
import { PARTNERS } from '../partners/seed'
import { testService } from '../testing'
import { DRIVER_PATH, TRUCK_PATH } from './records'
import { TRUCKS } from './seed'

const { trader, supplierTrader } = await testService()

const companyId = demoPartner(trader, PARTNERS.carrier).id
const PLATE = '津A12345'
const PHONE = '13611112222'
/**
 * The first driver of the usual truck in the seed, whose number ends in 00 for truck 0, driver 0.
 * Another order of `TRUCKS` would give this number to someone else.
 */
const ZHAO = { realName: '赵铁柱', phonenumber: '13700005500' }

/**
 * The body is spread last, so a case can replace the carrier or the plate, even with null.
 */
const addTruck = (body: object) =>
  trader.post(`${TRUCK_PATH}/addTruckWithDriver`, { companyId, truckNum: PLATE, ...body })
const addDriver = (body: object) =>
  trader.post(`${DRIVER_PATH}/addDriverWithTruck`, { companyId, phonenumber: PHONE, ...body })
/**
 * Edits get no defaults: the body must bring the `id` of the record.
 */
const editTruck = (body: object) => trader.put(`${TRUCK_PATH}/editTruckWithDriver`, body)
const editDriver = (body: object) => trader.put(`${DRIVER_PATH}/editDriverWithTruck`, body)

/**
 * List rows carry no drivers, so the row only supplies the id for reading the detail. An unknown
 * plate fails at the destructuring.
 */
async function truckWith(truckNum: string, by = trader) {
  const [{ id }] = await by.get<TruckRow[]>(`${TRUCK_PATH}/truckList`, { truckNum })
  return by.get<Truck>(`${TRUCK_PATH}/${id}`)
}
async function driverWith(phonenumber: string) {
  const [{ id }] = await trader.get<DriverRow[]>(`${DRIVER_PATH}/driverList`, { phonenumber })
  return trader.get<Driver>(`${DRIVER_PATH}/${id}`)
}
const offeredFor = (plate: string) =>
  trader.get<TruckDriver[]>(`/tms/truckCompanybind/findDriverList/${companyId}/${plate}`)

test('a driver saved with a truck has that truck, and a blank one is dropped', async () => {
  const driver = { realName: '马成', phonenumber: PHONE, idcardNum: '12010119900101003x' }
  await addTruck({ truckLoadWeight: 31.5, driverList: [{ realName: null }, driver] })

  expect(await offeredFor(PLATE)).toMatchObject([{ realName: '马成' }])
  expect(await driverWith(PHONE)).toMatchObject({
    idcardNum: '12010119900101003X',
    companyName: PARTNERS.carrier,
    truckList: [{ truckNum: PLATE, truckLoadWeight: '31.5', removed: 0 }],
  })
})

test('a known plate or phone number binds its record, and keeps its papers', async () => {
  const { truckNum } = TRUCKS.usual
  const [truck, driver] = [await truckWith(truckNum), await driverWith(ZHAO.phonenumber)]
  // The second entry names the same plate without a weight. It must neither wipe the 30 just saved
  // nor bind the driver twice.
  await addDriver({ truckList: [{ truckNum, truckLoadWeight: '30' }, { truckNum }] })
  await addTruck({ driverList: [ZHAO] })

  // Comparing the whole truck shows that the papers missing from the entries are still there.
  expect(await truckWith(truckNum)).toEqual({
    ...truck,
    truckLoadWeight: '30',
    driverList: [...truck.driverList, expect.objectContaining({ phonenumber: PHONE })],
  })
  expect((await truckWith(PLATE)).driverList).toMatchObject([
    { id: driver.id, cardUrlPositive: driver.cardUrlPositive },
  ])
})

test('an edit unbinds and clears, but changes neither plate nor carrier', async () => {
  const { truckNum } = TRUCKS.usual
  const truck = await truckWith(truckNum)
  const [first, second] = truck.driverList
  // The emptied name belongs to an entry marked as removed, whose fields are not read, so the
  // driver keeps his name. The emptied image is the truck's own and is cleared.
  await editTruck({
    ...truck,
    truckNum: PLATE,
    companyId: demoPartner(trader, PARTNERS.carrierWithChoices).id,
    truckImage: '',
    driverList: [{ ...first, removed: 1, realName: '' }, second],
  })
  expect(await truckWith(truckNum)).toMatchObject({
    companyId,
    truckImage: '',
    driverList: [second],
  })
  expect(await driverWith(ZHAO.phonenumber)).toMatchObject({ ...ZHAO, truckList: [] })

  // The remaining driver is unbound from the other side, through his own form, which leaves the
  // truck with nobody to offer.
  const driver = await driverWith(second.phonenumber!)
  await editDriver({ ...driver, truckList: [{ ...driver.truckList[0], removed: 1 }] })
  expect(await offeredFor(truckNum)).toEqual([])
})

/**
 * The fetched truck brings its `id`, so it is taken as an existing record and not matched by its
 * plate.
 */
const withTruck = async (truck: Promise<Truck>) => addDriver({ truckList: [await truck] })

// Each save is a function, so that nothing is sent before its own test runs. The texts are parts
// of the messages. A lower-case plate and a spaced number with +86 must still meet the stored
// record.
test.each<[string, () => Promise<unknown>]>([
  ['请选择承运商', () => addTruck({ companyId: null })],
  ['不是承运商', () => addTruck({ companyId: demoPartner(trader, PARTNERS.supplier).id })],
  ['请输入完整车牌号', () => addTruck({ truckNum: '津A1234' })],
  ['载重量须为不小于0的数字', () => addTruck({ truckLoadWeight: '-3' })],
  ['已有车辆', () => addTruck({ truckNum: TRUCKS.usual.truckNum.toLowerCase() })],
  ['司机赵铁柱', () => addTruck({ driverList: [{ ...ZHAO, realName: '马成' }] })],
  ['司机赵铁柱', () => addDriver({ ...ZHAO, phonenumber: '+86 137-0000-5500' })],
  ['司机赵铁柱', async () => editDriver({ ...(await addDriver({})), ...ZHAO })],
  ['请输入司机手机号', () => addDriver({ phonenumber: ' ' })],
  ['请输入司机手机号', async () => editDriver({ ...(await addDriver({})), phonenumber: '' })],
  ['同一承运商', () => withTruck(truckWith(TRUCKS.ofOtherCarrier.truckNum))],
  ['无权查看', () => withTruck(truckWith(TRUCKS.usual.truckNum, supplierTrader))],
])('refused: %s', (text, save) => expect(save()).rejects.toThrow(text))
