/** As much of a file's beginning as it takes to tell its format. */
export const HEAD_LENGTH = 16

/* eslint-disable no-control-regex -- signatures are bytes, read as Latin-1 */

/**
 * Formats that their first bytes give away, whatever the file is called: cameras and chat apps
 * often misname them. None of them runs script in a browser.
 */
const SIGNATURES = {
  png: /^\x89PNG\r\n\x1a\n/,
  jpg: /^\xff\xd8\xff/,
  gif: /^GIF8[79]a/,
  webp: /^RIFF.{4}WEBP/s,
  pdf: /^%PDF-/,
  // Takes in the QuickTime films of phone cameras, but not the stills that share their container.
  mp4: /^.{4}ftyp(iso|mp4|avc1|qt {2}|M4V|3gp|MSNV|XAVC|dash)/s,
  avi: /^RIFF.{4}AVI /s,
  mkv: /^\x1a\x45\xdf\xa3/,
  mpg: /^\x00\x00\x01[\xb3\xba]/,
  flv: /^FLV\x01/,
}

/** Photos of phones, which most browsers can't show. */
const HEIC = /^.{4}ftyp(hei|hev|mif1|msf1)/s

const COMPOUND_FILE = /^\xd0\xcf\x11\xe0\xa1\xb1\x1a\xe1/
const ZIP = /^PK\x03\x04/

/** Office documents share their containers with much else, so the name has to agree. */
const CONTAINERS = new Map([
  ['doc', COMPOUND_FILE],
  ['xls', COMPOUND_FILE],
  ['docx', ZIP],
  ['xlsx', ZIP],
])

/** What the user is told of a refused kind. */
export const refusalOf = (head: Buffer) =>
  HEIC.test(head.toString('latin1')) ? '不支持HEIC照片，请截图后上传' : '不支持该文件格式'

/** The extension under which a file is stored and served; undefined for a refused kind. */
export function trueExtension(head: Buffer, claimed: string) {
  const bytes = head.toString('latin1')
  if (CONTAINERS.get(claimed)?.test(bytes)) return claimed
  return Object.entries(SIGNATURES).find(([, signature]) => signature.test(bytes))?.[0]
}
