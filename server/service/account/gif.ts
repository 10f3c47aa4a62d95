export type Colour = [red: number, green: number, blue: number]

/** With this many colours every LZW code is one byte wide. */
export const PALETTE_SIZE = 128
const CLEAR = PALETTE_SIZE
const END = PALETTE_SIZE + 1
/** Clearing the decoder's table this often keeps its codes from growing wider. */
const RUN_LENGTH = 120

const word = (value: number) => [value & 0xff, value >> 8]

/** An uncompressed GIF; `pixels` are palette indexes, row by row. */
export function encodeGif(width: number, palette: Colour[], pixels: Uint8Array): Buffer {
  const size = [...word(width), ...word(pixels.length / width)]
  const screen = [...size, 0xf6, 0, 0, ...palette.flat()]
  const image = [0x2c, ...word(0), ...word(0), ...size, 0, Math.log2(PALETTE_SIZE)]
  const head = Buffer.from([...Buffer.from('GIF87a'), ...screen, ...image])
  const tail = Buffer.from([1, END, 0, 0x3b])

  // Each run has its length and the clearing code before it.
  const runs = Buffer.alloc(pixels.length + 2 * Math.ceil(pixels.length / RUN_LENGTH))
  for (let from = 0, to = 0; from < pixels.length; from += RUN_LENGTH) {
    const run = pixels.subarray(from, from + RUN_LENGTH)
    runs.set([run.length + 1, CLEAR], to)
    runs.set(run, to + 2)
    to += run.length + 2
  }
  return Buffer.concat([head, runs, tail])
}
