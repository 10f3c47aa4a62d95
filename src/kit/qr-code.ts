import { loadCode } from './code'

/** Sharp on a phone's screen, and in the picture that is saved. */
const LEAST_PIXELS = 450
/** The white margin that scanners need, in modules. */
const QUIET_ZONE = 4

/** A QR code as the data address of a PNG. A path on the app's own server is made a full address. */
export async function drawQrCode(text: string) {
  const { encode } = await loadCode(() => import('uqr'))
  const content = text.startsWith('/') ? location.origin + text : text
  const { size, data } = encode(content, { ecc: 'H', border: QUIET_ZONE })

  const scale = Math.ceil(LEAST_PIXELS / size)
  const canvas = document.createElement('canvas')
  canvas.width = canvas.height = size * scale
  const pen = canvas.getContext('2d')!
  data.forEach((row, y) =>
    row.forEach((dark, x) => {
      pen.fillStyle = dark ? '#000' : '#fff'
      pen.fillRect(x * scale, y * scale, scale, scale)
    }),
  )
  return canvas.toDataURL('image/png')
}
