// The legacy build also runs in the browsers of phones that are some years old.
import {
  getDocument,
  GlobalWorkerOptions,
  type PDFDocumentProxy,
  type PDFPageProxy,
} from 'pdfjs-dist/legacy/build/pdf.mjs'
import workerSrc from 'pdfjs-dist/legacy/build/pdf.worker.min.mjs?url'
import { fetchFile } from './files'
import { CANVAS_SIDE, jpegOf } from './pictures'

GlobalWorkerOptions.workerSrc = workerSrc

/** The size in pixels at which a page is drawn: sharp when zoomed, and within a phone's memory. */
const DRAWN_WIDTH = 1600

export interface PdfPage {
  /** Width to height. */
  ratio: number
  /** Draws the page. `signal` gives it up. */
  picture(signal: AbortSignal): Promise<Blob>
}

async function draw(page: PDFPageProxy, signal: AbortSignal) {
  const { width, height } = page.getViewport({ scale: 1 })
  // A web page saved as a PDF is one long sheet.
  const scale = Math.min(DRAWN_WIDTH / width, CANVAS_SIDE / Math.sqrt(width * height))
  const viewport = page.getViewport({ scale })
  const canvas = document.createElement('canvas')
  canvas.width = viewport.width
  canvas.height = viewport.height
  const task = page.render({ canvasContext: canvas.getContext('2d')!, viewport })
  signal.addEventListener('abort', () => task.cancel())
  try {
    await task.promise
    return await jpegOf(canvas, 0.9)
  } finally {
    // Both hold 15 MB. Browsers free them late, and Safari draws nothing beyond some 25 of them.
    canvas.width = 0
    page.cleanup()
  }
}

async function pagesOf(pdf: PDFDocumentProxy) {
  const pages = Array.from({ length: pdf.numPages }, (_, at) => pdf.getPage(at + 1))
  return (await Promise.all(pages)).map((page) => {
    const { width, height } = page.getViewport({ scale: 1 })
    return { ratio: width / height, picture: (signal: AbortSignal) => draw(page, signal) }
  })
}

/** The pages of a document. `signal` lets go of it. */
export async function openPdf(url: string, signal: AbortSignal): Promise<PdfPage[]> {
  const { file } = await fetchFile(url, { signal })
  if (!file) throw new Error(`No file came from ${url}`)
  const data = await file.arrayBuffer()
  const task = getDocument({ data, cMapUrl: '/pdf-cmaps/', isEvalSupported: false })
  try {
    return await pagesOf(await task.promise)
  } finally {
    // Not earlier: the library's worker throws when it is stopped while it opens a document.
    if (signal.aborted) task.destroy()
    else signal.addEventListener('abort', () => task.destroy())
  }
}
