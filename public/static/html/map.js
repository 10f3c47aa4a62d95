// The driving route from ?startAddress to ?endAddress; a sketch where no map service can be had.

const FRAME_PAGE = `<!doctype html>
<style>html, body, #map { height: 100%; margin: 0 }</style>
<div id="map"></div>
<script src="map-frame.js"></script>`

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

function drawSketch() {
  const [start, end] = addresses.map((address) => address || '暂无地址')
  document.getElementById('start').textContent = start
  document.getElementById('end').textContent = end
  document.getElementById('sketch').hidden = false
}

/**
 * The service's script is outside code, and our origin holds the login. So it runs in a frame
 * without an origin, whose page has no address at which it could be opened outside the sandbox.
 */
function showMap(service) {
  const frame = document.createElement('iframe')
  Object.assign(frame, { title: '地图', sandbox: 'allow-scripts', srcdoc: FRAME_PAGE })
  const handOver = () => frame.contentWindow.postMessage({ ...service, addresses }, '*')
  frame.addEventListener('load', handOver, { once: true })
  addEventListener('message', ({ source, data }) => {
    if (source !== frame.contentWindow || data !== 'map-failed') return
    frame.remove()
    drawSketch()
  })
  document.getElementById('map').append(frame)
}

const service = await fetch('/cloud/map-service')
  .then((reply) => reply.json())
  .catch(() => ({}))
if (service.script) showMap(service)
else drawSketch()
