import { toast } from './feedback'
import { leave } from './navigation'
import { ignoresDownloads } from './platform'
import { openOutside } from './runtime'

const ACCEPT = {
  // With pictures alone, Chrome on Android opens the album and does not offer the camera.
  picture: 'image/*,android/allowCamera',
  video: 'video/*',
  media: 'image/*,video/*,android/allowCamera',
  document: '.pdf,.doc,.docx,.xls,.xlsx,.png,.jpg,.jpeg,.mp4,.avi,.mkv,.mpg,.flv',
}

export type FileSource = keyof typeof ACCEPT

/** Opens the phone's chooser, which only a tap may do. A cancelled choice is an empty one. */
export function chooseFiles(source: FileSource, { multiple = false } = {}) {
  const input = document.createElement('input')
  Object.assign(input, { type: 'file', accept: ACCEPT[source], multiple, hidden: true })
  // Safari forgets an input that is not in the document while the camera is open.
  document.body.append(input)
  return new Promise<File[]>((resolve) => {
    input.onchange = input.oncancel = () => {
      resolve([...(input.files ?? [])])
      input.remove()
    }
    input.click()
  })
}

export interface TransferOptions {
  /** Hears the share that has been transferred, from 0 to 1. */
  onProgress?(share: number): void
  signal?: AbortSignal
}

const MOST_STANDSTILL_MS = 60_000

/** Ends a transfer that gets no further, so that the user can try again. */
function endIfStuck(call: XMLHttpRequest) {
  let timer: ReturnType<typeof setTimeout>
  function wait() {
    clearTimeout(timer)
    timer = setTimeout(() => call.abort(), MOST_STANDSTILL_MS)
  }
  wait()
  for (const side of [call, call.upload]) side.addEventListener('progress', wait)
  call.addEventListener('loadend', () => clearTimeout(timer))
}

type UploadReply = { code: number; msg: string; fileID: string }

/** Why an upload failed that may succeed at the next try. */
export const UPLOAD_CUT_OFF = '上传中断，请重新上传'

/** A proxy on the way may take less than the server does. */
const TOO_LARGE = '文件过大，无法上传'

/** Sends a file to cloud storage. Fails with a text that can be shown when no reply comes. */
export function sendToCloud(
  file: Blob,
  cloudPath: string,
  token: string,
  { onProgress, signal }: TransferOptions,
) {
  const form = new FormData()
  form.append('file', file, cloudPath)

  // Unlike fetch, this reports the progress of what it sends.
  const call = new XMLHttpRequest()
  call.open('POST', '/cloud/upload')
  // `authorization` is left to the password of a proxy on the way.
  call.setRequestHeader('x-authorization', `Bearer ${token}`)
  call.responseType = 'json'
  call.upload.onprogress = ({ loaded, total }) => onProgress?.(loaded / total)
  signal?.addEventListener('abort', () => call.abort())
  endIfStuck(call)

  return new Promise<UploadReply>((resolve, reject) => {
    call.onloadend = () => {
      const { response, status } = call
      // From 500 up, it may succeed once the server or the service behind it is back.
      if (response && status < 500) resolve(response)
      else reject(status === 413 ? TOO_LARGE : UPLOAD_CUT_OFF)
    }
    call.send(form)
  })
}

/** The app may read such a file only if its host allows that (CORS); the browser itself always may. */
export const isOnOtherHost = (url: string) =>
  /^https?:\/\//i.test(url) && !url.startsWith(`${location.origin}/`)

/** Hands a file to the phone, which keeps it and offers it to a viewer or an installer. */
export function saveFile(file: Blob, name: string) {
  const href = URL.createObjectURL(file)
  Object.assign(document.createElement('a'), { href, download: name }).click()
  // Safari reads the file only once the user has agreed to keep it.
  setTimeout(() => URL.revokeObjectURL(href), 60_000)
}

/**
 * Fetches a file. `answered` is false where the host was out of reach or does not let the app
 * read it, which a browser does not tell apart.
 */
export function fetchFile(url: string, { onProgress, signal }: TransferOptions = {}) {
  const call = new XMLHttpRequest()
  let answered = false
  call.open('GET', url)
  call.responseType = 'blob'
  call.onreadystatechange = () => (answered ||= call.status > 0)
  call.onprogress = ({ loaded, total }) => total && onProgress?.(loaded / total)
  signal?.addEventListener('abort', () => call.abort())
  endIfStuck(call)

  return new Promise<{ file?: Blob; answered: boolean }>((resolve) => {
    call.onloadend = () =>
      resolve({ file: call.status === 200 ? call.response : undefined, answered })
    call.send()
  })
}

/** Leaves the app for the file, and going back returns to it: for browsers that ignore downloads. */
export const openInPlace = (url: string) => leave(() => location.assign(url))

/**
 * Fetches a file, hands it to the phone and tells the user. Where the app can't do that, the
 * browser opens the file's own address.
 */
export async function downloadFile(url: string, name: string, saved = '文件已经保存') {
  if (ignoresDownloads) return openInPlace(url)
  const { file } = await fetchFile(url)
  if (file) saveFile(file, name)
  else if (isOnOtherHost(url)) return openOutside(url, { afterCall: true })
  toast(file ? saved : '失败请重新下载')
}
