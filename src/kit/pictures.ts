import { createLanes } from './lanes'

/** On a canvas with more pixels than a square of this side, Safari draws nothing, without a word. */
export const CANVAS_SIDE = 4096

/** What is drawn on a canvas, as a JPEG. */
export const jpegOf = (canvas: HTMLCanvasElement, quality?: number) =>
  new Promise<Blob>((resolve, reject) =>
    canvas.toBlob((picture) => (picture ? resolve(picture) : reject()), 'image/jpeg', quality),
  )

/** Those of a phone's camera have 3 to 8 MB, and few are ever zoomed that far. */
const LARGE = 1024 * 1024
/** Small print stays legible. The long side may be that of a long screenshot. */
const SHORT_SIDE = 1600

async function shrink(photo: File) {
  const image = new Image()
  const canvas = document.createElement('canvas')
  const loaded = new Promise((resolve, reject) => {
    image.onload = resolve
    image.onerror = reject
  })
  image.src = URL.createObjectURL(photo)
  try {
    await loaded
    // An <img> has been turned upright in every browser, and so are its sizes.
    const { naturalWidth, naturalHeight } = image
    const scale = Math.min(1, SHORT_SIDE / Math.min(naturalWidth, naturalHeight))
    canvas.width = naturalWidth * scale
    canvas.height = naturalHeight * scale
    if (canvas.width * canvas.height > CANVAS_SIDE ** 2) return photo

    const context = canvas.getContext('2d')!
    // A JPEG has no transparent ground: that would turn black.
    context.fillStyle = '#fff'
    context.fillRect(0, 0, canvas.width, canvas.height)
    context.drawImage(image, 0, 0, canvas.width, canvas.height)
    const smaller = await jpegOf(canvas, 0.8)
    return smaller.size < photo.size ? new File([smaller], 'photo.jpg') : photo
  } catch {
    // The server may know what this browser can't read.
    return photo
  } finally {
    URL.revokeObjectURL(image.src)
    canvas.width = 0
  }
}

/** An open photo fills 50 MB of memory. */
const oneAtATime = createLanes(1)

/** A large photo in a size that travels quickly; any other file as it is. `signal` gives it up. */
export const lightPhoto = async (file: File, signal?: AbortSignal) =>
  file.size > LARGE && /^image\/(jpe?g|png)$/.test(file.type)
    ? oneAtATime(async () => (signal?.aborted ? file : shrink(file)))
    : file
