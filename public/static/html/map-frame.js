// Runs in the sandboxed frame that map.js makes: loads the map service and draws the route with it.

const START_VIEW = { longitude: 116.404, latitude: 39.915, zoom: 15, heading: 64.5, tilt: 73 }

/**
 * The promise's resolve and reject become the element's onload and onerror, so it settles once the
 * script has run or could not be loaded.
 */
const loadScript = (src) =>
  new Promise((onload, onerror) =>
    document.head.append(Object.assign(document.createElement('script'), { src, onload, onerror })),
  )

function createMap(service) {
  const map = new service.Map('map')
  map.centerAndZoom(new service.Point(START_VIEW.longitude, START_VIEW.latitude), START_VIEW.zoom)
  map.enableScrollWheelZoom(true)
  map.setHeading(START_VIEW.heading)
  map.setTilt(START_VIEW.tilt)
  return map
}

/**
 * The script has to finish first, since it is what puts the service under window[global].
 */
async function drawRoute({ script, global, addresses }) {
  await loadScript(script)
  const service = window[global]
  const map = createMap(service)

  // An empty address passes through without a lookup; then no route is searched, and the map stays
  // at START_VIEW.
  const pointOf = (address) =>
    address && new Promise((found) => new service.Geocoder().getPoint(address, found))
  const [start, end] = await Promise.all(addresses.map(pointOf))
  if (!start || !end) return
  new service.DrivingRoute(map, { renderOptions: { map, autoViewport: true } }).search(start, end)
}

// Heeds the embedding page alone. A rejection on the way is answered with "map-failed", on which
// map.js swaps the frame for its sketch.
addEventListener('message', ({ source, data }) => {
  if (source === parent) drawRoute(data).catch(() => parent.postMessage('map-failed', '*'))
})
