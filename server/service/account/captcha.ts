/*
 * Draws a text of digits as a GIF. Digits become lines of points, the lines are painted as round
 * dabs into one array of shades, and the encoder gets that array with a palette that turns shades
 * into colours. Slant, height and crossing lines are random.
 */
import { encodeGif, PALETTE_SIZE, type Colour } from './gif'

type Point = [x: number, y: number]

const WIDTH = 208
const HEIGHT = 72
const GROUND: Colour = [234, 242, 255]
const INK: Colour = [24, 88, 200]

/** Each digit as one line through a grid 4 wide and 8 high; "14" is the point x 1, y 4. */
const DIGITS = [
  '10 30 42 46 38 18 06 02 10',
  '12 30 38',
  '02 01 10 30 41 43 07 08 48',
  '01 10 30 41 43 34 24 34 45 47 38 18 07',
  '38 30 05 06 46',
  '40 00 04 13 33 44 47 38 18 07',
  '30 20 03 07 18 38 47 45 34 14 05',
  '00 40 18',
  '14 03 01 10 30 41 43 34 14 05 07 18 38 47 45 34',
  '18 28 45 41 30 10 01 03 14 34 43',
]

/**
 * Shade 0 is GROUND and shade 127 is INK, with even steps between: the red of shade 64 is 234 -
 * 210 * 64 / 127, rounded to 128.
 */
const PALETTE = Array.from(
  { length: PALETTE_SIZE },
  (_, shade) =>
    GROUND.map((ground, at) =>
      Math.round(ground + ((INK[at] - ground) * shade) / (PALETTE_SIZE - 1)),
    ) as Colour,
)

const around = (middle: number, spread: number) => middle + (Math.random() * 2 - 1) * spread

/** The line of a digit, slanted and shifted at random around `centre`. */
function digitLine(digit: string, centre: number): Point[] {
  // With centre 41.6, slant 1 and middle 36, the point "10" lands at x 41.6 - 5 - 4 = 32.6 and y
  // 36 - 20 = 16.
  const [slant, middle] = [around(0, 1.2), around(HEIGHT / 2, 8)]
  return (DIGITS[Number(digit)]?.split(' ') ?? []).map(([column, row]) => {
    const [x, y] = [Number(column) - 2, Number(row) - 4]
    return [centre + x * 5 + y * slant, middle + y * 5]
  })
}

function drawLine(pixels: Uint8Array, line: Point[], radius: number) {
  function dab([atX, atY]: Point) {
    for (let y = Math.floor(atY - radius); y <= atY + radius; y++) {
      for (let x = Math.floor(atX - radius); x <= atX + radius; x++) {
        // Negative beyond the radius, so the corners of the square stay untouched; a part shade
        // near the edge smooths the line.
        const cover = Math.min(1, radius - Math.hypot(x - atX, y - atY))
        const shade = Math.round(cover * (PALETTE_SIZE - 1))
        // The darker shade stays, so overlapping dabs do not add up and lines may be drawn in any
        // order.
        if (shade > pixels[y * WIDTH + x]) pixels[y * WIDTH + x] = shade
      }
    }
  }
  line.slice(1).forEach(([toX, toY], at) => {
    const [fromX, fromY] = line[at]
    const step = 0.5 / Math.hypot(toX - fromX, toY - fromY)
    for (let way = 0; way <= 1; way += step) {
      dab([fromX + (toX - fromX) * way, fromY + (toY - fromY) * way])
    }
  })
}

/** A GIF of the digits in `text`, crossed by two faint lines. */
export function drawCaptcha(text: string): Buffer {
  const pixels = new Uint8Array(WIDTH * HEIGHT)
  const pitch = WIDTH / (text.length + 1)
  const crossing = () => [4, WIDTH / 2, WIDTH - 4].map((x): Point => [x, around(HEIGHT / 2, 28)])
  for (const line of [crossing(), crossing()]) drawLine(pixels, line, 0.9)
  for (const [at, digit] of [...text].entries()) {
    drawLine(pixels, digitLine(digit, pitch * (at + 1)), 2.8)
  }
  return encodeGif(WIDTH, PALETTE, pixels)
}
