import { loadCode } from './code'

/** Decoding takes longer with every pixel, and a code that is held up to the camera needs few. */
const FRAME_WIDTH = 640
const PAUSE_MS = 150

async function openCamera() {
  // No permission would help here: browsers offer no camera on plain http.
  if (!isSecureContext) throw '此网址不支持相机，请向平台管理员索取 https 开头的网址'
  try {
    return await navigator.mediaDevices.getUserMedia({ video: { facingMode: 'environment' } })
  } catch {
    throw '无法使用相机，请检查相机权限'
  }
}

function frameOf(video: HTMLVideoElement, canvas: HTMLCanvasElement) {
  canvas.width = FRAME_WIDTH
  canvas.height = (FRAME_WIDTH * video.videoHeight) / video.videoWidth
  const { width, height } = canvas
  const context = canvas.getContext('2d', { willReadFrequently: true })!
  context.drawImage(video, 0, 0, width, height)
  return context.getImageData(0, 0, width, height)
}

/** Shows the camera in `video` until it sees a QR code. Answers its text; undefined if stopped. */
export async function scanCode(video: HTMLVideoElement, stop: AbortSignal) {
  const { default: decode } = await loadCode(() => import('jsqr'))
  const camera = await openCamera()
  const canvas = document.createElement('canvas')
  try {
    video.autoplay = true
    video.srcObject = camera
    while (!stop.aborted) {
      const frame = video.videoWidth ? frameOf(video, canvas) : undefined
      const text = frame && decode(frame.data, frame.width, frame.height)?.data
      if (text) return text
      await new Promise((resolve) => setTimeout(resolve, PAUSE_MS))
    }
  } finally {
    for (const track of camera.getTracks()) track.stop()
  }
}
