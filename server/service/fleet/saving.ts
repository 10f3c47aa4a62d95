/*
 * Saves a truck with its drivers, or a driver with their trucks, in one call. The main record is
 * created or changed first, because the entries of its list are then checked against its carrier
 * and bound to it. An entry with an id changes that record; one without is matched by plate or
 * phone number, or else created. Both directions end in `setBound`, which writes the binding on
 * the truck.
 */
import type { Call } from '../core/call'
import { parse, required } from '../core/fields'
import { refuse } from '../core/reply'
import { partnerOf } from '../partners/lookups'
import { ROLE } from '../partners/records'
import { driverForm, entryList, truckForm } from './forms'
import {
  drivers,
  trucks,
  type DriverFields,
  type DriverRecord,
  type TruckFields,
  type TruckRecord,
} from './records'

// Within a carrier, a truck is known by its plate and a driver by their phone number.

const truckWith = (call: Call, companyId: number, { truckNum }: TruckFields) =>
  trucks.first(call, { companyId, truckNum })

/**
 * Drivers without a number are never matched; otherwise two of them would pass for the same
 * person.
 */
const driverWith = (call: Call, companyId: number, { phonenumber }: DriverFields) =>
  phonenumber ? drivers.first(call, { companyId, phonenumber }) : undefined

const refusePhone = ({ phonenumber, realName }: DriverRecord) =>
  refuse(`该承运商已有手机号为${phonenumber}的司机${realName}`)

/** A new entry that turns out to be known must not wipe the papers that it leaves out. */
const filledIn = <Fields extends object>(fields: Fields) =>
  Object.fromEntries(Object.entries(fields).filter(([, value]) => value)) as Partial<Fields>

const chosenCarrier = (call: Call) =>
  partnerOf(call, required(call.input.companyId, '请选择承运商'), ROLE.carrier).id

/**
 * Guards entries that come with an id: a truck of one carrier cannot be bound to a driver of
 * another.
 */
const ofCarrier = <Row extends { companyId: number }>(record: Row, companyId: number) =>
  record.companyId === companyId ? record : refuse('车辆和司机须属于同一承运商')

/** A form brings its trucks or drivers as its page read them. Only those that it changes are judged. */
function saved<Row>(call: Call, { id }: { id: number }, update: () => Row) {
  let row!: Row
  // The update runs inside the callback, which sets `row`. The id joins the call's subjects only
  // if the store reports a change.
  const isChanged = call.store.isChangedBy(() => (row = update()))
  if (isChanged) call.subjects.add(id)
  return row
}

/** A plate never changes: waybills name their truck by it. */
function changeTruck(call: Call, truck: TruckRecord, sent: object) {
  // Fields that were not sent keep their stored value, while an empty text that was sent clears
  // it. The form drops everything else, such as `companyId`, so the carrier stays too.
  const fields = parse(truckForm, { ...truck, ...sent, truckNum: truck.truckNum })
  return saved(call, truck, () => trucks.update(call, truck, fields))
}

function changeDriver(call: Call, driver: DriverRecord, sent: object) {
  const fields = parse(driverForm, { ...driver, ...sent })
  const holder = driverWith(call, driver.companyId, fields)
  // A driver who keeps their number finds themselves here, which is no clash.
  if (holder && holder.id !== driver.id) refusePhone(holder)
  return saved(call, driver, () => drivers.update(call, driver, fields))
}

/**
 * With a stored weight of 33, an entry with an empty weight leaves 33 and one with 30 replaces it.
 * A new truck starts without drivers; the caller binds them.
 */
function listedTruck(call: Call, companyId: number, fields: TruckFields) {
  const known = truckWith(call, companyId, fields)
  return known
    ? saved(call, known, () => trucks.update(call, known, filledIn(fields)))
    : trucks.create(call, { ...fields, companyId, driverIds: [] })
}

function listedDriver(call: Call, companyId: number, fields: DriverFields) {
  // Without a phone number nobody is known, so such an entry creates a new driver at each save.
  const known = driverWith(call, companyId, fields)
  if (!known) return drivers.create(call, { ...fields, companyId })
  // Under another name it is a mistyped number rather than the same person.
  if (known.realName && fields.realName && known.realName !== fields.realName) refusePhone(known)
  return saved(call, known, () => drivers.update(call, known, filledIn(fields)))
}

function setBound(call: Call, truck: { id: number }, driver: { id: number }, bound: boolean) {
  // Read afresh from the store, so that bindings made by earlier entries of the same list are
  // kept. The set makes binding an already bound driver harmless: 7 added to [5, 7] leaves [5, 7].
  const driverIds = new Set(trucks.get(call, truck.id).driverIds)
  if (bound) driverIds.add(driver.id)
  else driverIds.delete(driver.id)
  saved(call, truck, () => trucks.update(call, truck, { driverIds: [...driverIds] }))
}

function saveDriversOf(call: Call, truck: TruckRecord) {
  for (const entry of parse(entryList, call.input.driverList)) {
    if (entry.id) {
      // The carrier is checked for removed entries as well, before anything about the driver
      // changes.
      const driver = ofCarrier(drivers.own(call, entry.id), truck.companyId)
      if (!entry.removed) changeDriver(call, driver, entry)
      // Removing only unbinds: the driver's record stays, and what was typed in the entry is
      // ignored.
      setBound(call, truck, driver, !entry.removed)
    } else if (!entry.removed) {
      const fields = parse(driverForm, entry)
      // The form starts with a blank driver, and may be saved so.
      if (!Object.values(fields).some(Boolean)) continue
      setBound(call, truck, listedDriver(call, truck.companyId, fields), true)
    }
  }
  return { id: truck.id }
}

/**
 * Mirrors `saveDriversOf`, except that a blank entry is not skipped: `truckForm` refuses it for
 * want of a plate.
 */
function saveTrucksOf(call: Call, driver: DriverRecord) {
  for (const entry of parse(entryList, call.input.truckList)) {
    if (entry.id) {
      const truck = ofCarrier(trucks.own(call, entry.id), driver.companyId)
      if (!entry.removed) changeTruck(call, truck, entry)
      setBound(call, truck, driver, !entry.removed)
    } else if (!entry.removed) {
      setBound(call, listedTruck(call, driver.companyId, parse(truckForm, entry)), driver, true)
    }
  }
  return { id: driver.id }
}

export function addTruck(call: Call) {
  const companyId = chosenCarrier(call)
  const fields = parse(truckForm, call.body)
  // Adding a known plate directly is refused, whereas the same plate in a driver's list binds the
  // existing truck.
  if (truckWith(call, companyId, fields)) refuse(`该承运商已有车辆${fields.truckNum}`)
  return saveDriversOf(call, trucks.create(call, { ...fields, companyId, driverIds: [] }))
}

/**
 * The carrier is not read from the input; the stored truck decides which drivers may be bound.
 */
export const editTruck = (call: Call) =>
  saveDriversOf(call, changeTruck(call, trucks.own(call, call.input.id), call.input))

const NO_PHONE = '请输入司机手机号'

export function addDriver(call: Call) {
  const companyId = chosenCarrier(call)
  const fields = parse(driverForm, call.body)
  required(fields.phonenumber, NO_PHONE)
  const known = driverWith(call, companyId, fields)
  if (known) refusePhone(known)
  return saveTrucksOf(call, drivers.create(call, { ...fields, companyId }))
}

/**
 * `changeDriver` accepts an empty number because it also serves the drivers in a truck's list, so
 * the number is required here.
 */
export function editDriver(call: Call) {
  const driver = changeDriver(call, drivers.own(call, call.input.id), call.input)
  required(driver.phonenumber, NO_PHONE)
  return saveTrucksOf(call, driver)
}
