// The driving route from ?startAddress to ?endAddress; a sketch where no map service can be had.

const START_VIEW = { longitude: 116.404, latitude: 39.915, zoom: 15, heading: 64.5, tilt: 73 }

/** Decoded as a URI: "+" and the escapes of reserved characters stay. */
function addressIn(key) {
  const pairs = location.search.slice(1).split('&')
  const value = pairs.find((pair) => pair.startsWith(`${key}=`))?.slice(key.length + 1) ?? ''
  try {
    return decodeURI(value)
  } catch {
    return value
  }
}

const addresses = [addressIn('startAddress'), addressIn('endAddress')]

async function loadService() {
  const { script, global } = await (await fetch('/cloud/map-service')).json()
  if (!script) return undefined
  await new Promise((onload, onerror) =>
    document.head.append(
      Object.assign(document.createElement('script'), { src: script, onload, onerror }),
    ),
  )
  return window[global]
}

async function drawRoute(service) {
  const map = new service.Map('map')
  map.centerAndZoom(new service.Point(START_VIEW.longitude, START_VIEW.latitude), START_VIEW.zoom)
  map.enableScrollWheelZoom(true)
  map.setHeading(START_VIEW.heading)
  map.setTilt(START_VIEW.tilt)

  const pointOf = (address) =>
    address && new Promise((found) => new service.Geocoder().getPoint(address, found))
  const [start, end] = await Promise.all(addresses.map(pointOf))
  if (!start || !end) return
  new service.DrivingRoute(map, { renderOptions: { map, autoViewport: true } }).search(start, end)
}

function drawSketch() {
  const [start, end] = addresses.map((address) => address || '暂无地址')
  document.getElementById('start').textContent = start
  document.getElementById('end').textContent = end
  document.getElementById('sketch').hidden = false
}

const service = await loadService().catch(() => undefined)
if (service) await drawRoute(service)
else drawSketch()
