export type Colour = [red: number, green: number, blue: number]

/** With this many colours every LZW code is one byte wide. */
export const PALETTE_SIZE = 128
const CLEAR = PALETTE_SIZE
const END = PALETTE_SIZE + 1
/** Clearing the decoder's table this often keeps its codes from growing wider. */
const RUN_LENGTH = 120

const word = (value: number) => [value & 0xff, value >> 8]
const block = (bytes: number[]) => [bytes.length, ...bytes]

/** An uncompressed GIF; `pixels` are palette indexes, row by row. */
export function encodeGif(width: number, palette: Colour[], pixels: number[]): Buffer {
  const size = [...word(width), ...word(pixels.length / width)]
  const runs = Array.from({ length: Math.ceil(pixels.length / RUN_LENGTH) }, (_, run) =>
    block([CLEAR, ...pixels.slice(run * RUN_LENGTH, (run + 1) * RUN_LENGTH)]),
  )
  const screen = [...size, 0xf6, 0, 0, ...palette.flat()]
  const image = [0x2c, ...word(0), ...word(0), ...size, 0]
  const imageData = [Math.log2(PALETTE_SIZE), ...runs.flat(), ...block([END]), 0]
  return Buffer.from([...Buffer.from('GIF87a'), ...screen, ...image, ...imageData, 0x3b])
}
