// The legacy build also runs in the browsers of phones that are some years old.
import {
  getDocument,
  GlobalWorkerOptions,
  type PDFPageProxy,
} from 'pdfjs-dist/legacy/build/pdf.mjs'
import workerSrc from 'pdfjs-dist/legacy/build/pdf.worker.min.mjs?url'

GlobalWorkerOptions.workerSrc = workerSrc

/** The size in pixels at which a page is drawn: sharp when zoomed, and within a phone's memory. */
const DRAWN_WIDTH = 1600

export interface PdfPage {
  /** Width to height. */
  ratio: number
  /** Draws the page, and answers the address of the picture. */
  picture(): Promise<string>
}

async function draw(page: PDFPageProxy) {
  const viewport = page.getViewport({ scale: DRAWN_WIDTH / page.getViewport({ scale: 1 }).width })
  const canvas = document.createElement('canvas')
  canvas.width = viewport.width
  canvas.height = viewport.height
  await page.render({ canvasContext: canvas.getContext('2d')!, viewport }).promise
  return canvas.toDataURL('image/jpeg', 0.9)
}

/** The pages of a document. `signal` lets go of it. */
export async function openPdf(url: string, signal: AbortSignal): Promise<PdfPage[]> {
  signal.throwIfAborted()
  const task = getDocument({ url, cMapUrl: '/pdf-cmaps/', isEvalSupported: false })
  signal.addEventListener('abort', () => task.destroy())
  const pdf = await task.promise
  const pages = Array.from({ length: pdf.numPages }, (_, at) => pdf.getPage(at + 1))
  return (await Promise.all(pages)).map((page) => {
    const { width, height } = page.getViewport({ scale: 1 })
    return { ratio: width / height, picture: () => draw(page) }
  })
}
