const PAGE = { width: 595, height: 842, margin: 56 }
const BODY = { width: PAGE.width - 2 * PAGE.margin, height: PAGE.height - 2 * PAGE.margin }

/** Font sizes, and the heights of their lines. */
const TITLE = { size: 22, height: 48 }
const TEXT = { size: 13, height: 26 }
const CELL = { size: 10, height: 18, padding: 5 }

/** A table across the page. `widths` are its columns' shares; the first row is its head. */
export interface Table {
  widths: number[]
  rows: string[][]
}

/** One line of the document, which draws itself below `top`. */
interface Line {
  height: number
  draw(top: number): string
}

/** Lines that stay together. A page that begins with them has the lines of `head` above. */
interface Group {
  lines: Line[]
  head?: Line[]
}

/** One of the Chinese fonts that PDF readers bring along, so none has to be embedded. */
const CHINESE_FONT = `<< /Type /Font /Subtype /Type0 /BaseFont /STSong-Light /Encoding /UniGB-UTF16-H
  /DescendantFonts [<< /Type /Font /Subtype /CIDFontType0 /BaseFont /STSong-Light
    /CIDSystemInfo << /Registry (Adobe) /Ordering (GB1) /Supplement 4 >>
    /FontDescriptor << /Type /FontDescriptor /FontName /STSong-Light /Flags 6 /ItalicAngle 0
      /FontBBox [-25 -254 1000 880] /Ascent 880 /Descent -120 /CapHeight 880 /StemV 93 >> >>] >>`

const LATIN_FONT =
  '<< /Type /Font /Subtype /Type1 /BaseFont /Helvetica /Encoding /WinAnsiEncoding >>'
const SYMBOL_FONT = '<< /Type /Font /Subtype /Type1 /BaseFont /Symbol >>'

/**
 * What a print server's Chinese font may lack, such as the Φ of a diameter, stands in other fonts that
 * every reader has. These hold their `chars` at `codes`, and Latin letters at their usual ones.
 */
const STANDARD_FONTS = [
  {
    name: 'Latin',
    chars: '€…‰‘’“”•–— -~\xa0-\xff',
    codes: '\x80\x85\x89\x91\x92\x93\x94\x95\x96\x97',
  },
  {
    name: 'Symbol',
    chars: 'ΑΒΓΔΕΖΗΘΙΚΛΜΝΞΟΠΡΣΤΥΦΧΨΩαβγδεζηθικλμνξοπρστυφχψω≤≥≠≈∞√∠⌀∅←↑→↓′″',
    codes:
      'ABGDEZHQIKLMNXOPRSTUFCYWabgdezhqiklmnxoprstufcyw\xa3\xb3\xb9\xbb\xa5\xd6\xd0\xc6\xc6\xac\xad\xae\xaf\xa2\xb2',
  },
]

const utf16 = (text: string) => Buffer.from(text, 'utf16le').swap16().toString('hex')

const stream = (content: string) => `<< /Length ${content.length} >>\nstream\n${content}\nendstream`

/** Emoji, and the rarest characters of names: the Chinese font lacks them. */
const LACKING = /[^\0-\uffff]/gu

/**
 * Leaves a gap for each lacking character: an invisible letter as wide as a Chinese one. `meanings`
 * tells a reader which character it stands for, so that this is what one copies.
 */
const gapFont = (meanings: number) =>
  `<< /Type /Font /Subtype /Type1 /BaseFont /Helvetica /ToUnicode ${meanings} 0 R
    /Encoding << /Type /Encoding /Differences [0${' /AE'.repeat(256)}] >> >>`

const gapMeanings = (codes: Map<string, string>) =>
  stream(`/CIDInit /ProcSet findresource begin
12 dict begin begincmap /CMapName /Gaps def /CMapType 2 def
1 begincodespacerange <00> <ff> endcodespacerange
${[...codes].map(([char, code]) => `1 beginbfchar <${code}> <${utf16(char)}> endbfchar\n`).join('')}
endcmap end end`)

/**
 * Runs of one font: Latin, symbols, lacking characters, and Chinese. Any other character, such as ✓, is
 * a run of its own: a reader whose font lacks it may misread the rest of the run.
 */
const RUNS = new RegExp(
  [
    ...STANDARD_FONTS.map(({ chars }) => `([${chars}]+)`),
    '([^\\0-\\uffff]+)|[\\u2e80-\\ua4cf\\uff00-\\uffef]+|.',
  ].join('|'),
  'gu',
)

/**
 * Written in hexadecimal, no text can be mistaken for a drawing command. Lacking characters get
 * their codes when the whole document is known (`pdfDocument`).
 */
function drawText(text: string, size: number, x: number, y: number) {
  const runs = [...text.matchAll(RUNS)].map(([run, ...found]) => {
    if (found.at(-1)) return `/Gap ${size} Tf 3 Tr <${run}> Tj 0 Tr`
    const font = STANDARD_FONTS[found.findIndex(Boolean)]
    if (!font) return `/Song ${size} Tf <${utf16(run)}> Tj`
    const codes = [...run].map((char) => font.codes[font.chars.indexOf(char)] ?? char).join('')
    return `/${font.name} ${size} Tf <${Buffer.from(codes, 'latin1').toString('hex')}> Tj`
  })
  return `BT ${x} ${y} Td ${runs.join(' ')} ET`
}

/** Chinese characters are square. Latin ones are estimated, on the wide side. */
const widthOf = (text: string, size: number) =>
  [...text].reduce(
    (sum, char) => sum + (/[A-Z]/.test(char) ? 0.75 : /[ -~\xa0-\xff‘’“”]/.test(char) ? 0.58 : 1),
    0,
  ) * size

/** A number, or a short Latin word, stays in one piece. */
const PIECES = /[\w.]{1,12}|./gsu

/** These also hold the marks around a piece: no line begins with "）" or "。", or ends with "（". */
const MARKED_PIECES = /[\p{Ps}\p{Pi}]*([\w.]{1,12}|.)[\p{Pe}\p{Pf}，。、；：？！,;:?!]*/gsu

/** Breaks a text at its own line ends, and wherever it would grow wider than `width`. */
function wrap(text: string, size: number, width: number) {
  const lines: string[] = []
  // Pasted text brings tabs, and invisible characters that fonts show as boxes.
  const visible = text
    .replaceAll('\t', ' ')
    .replace(/[\p{Cf}\ufe0f]/gu, '')
    // No standard font has Ⅲ, ℃, ㎥ or ①, but all have III, °C, m³ and (1).
    .replaceAll('㎥', 'm³')
    .replace(/[\u2100-\u214f\u2160-\u218b]/g, (char) => char.normalize('NFKC'))
    .replace(/[①-⑳]/g, (char) => `(${char.normalize('NFKC')})`)
  for (const paragraph of visible.split(/\r?\n/)) {
    let line = ''
    const pieces = (paragraph.match(MARKED_PIECES) ?? []).flatMap((piece) =>
      widthOf(piece, size) > width ? piece.match(PIECES)! : piece,
    )
    for (const piece of pieces) {
      if (line && widthOf(line + piece, size) > width) {
        lines.push(line)
        line = ''
      }
      line += piece
    }
    lines.push(line)
  }
  return lines
}

const baseline = (top: number, { size, height }: typeof TEXT) => top - height / 2 - size * 0.35

const textLines = (text: string, font: typeof TEXT, centred = false): Line[] =>
  wrap(text, font.size, BODY.width).map((line) => {
    const x = centred ? (PAGE.width - widthOf(line, font.size)) / 2 : PAGE.margin
    return { height: font.height, draw: (top) => drawText(line, font.size, x, baseline(top, font)) }
  })

const rule = (x1: number, y1: number, x2: number, y2: number) => `${x1} ${y1} m ${x2} ${y2} l S`

/** The lines of a table's row; `edges` are the places of its vertical rules. */
function rowLines(row: string[], edges: number[]): Line[] {
  const { size, height, padding } = CELL
  const cells = row.map((text, at) => wrap(text, size, edges[at + 1] - edges[at] - 2 * padding))
  const length = Math.max(...cells.map((cell) => cell.length))
  const across = (y: number) => rule(edges[0], y, edges.at(-1)!, y)
  return Array.from({ length }, (_, line) => ({
    height,
    draw: (top) =>
      [
        ...cells.map((cell, at) =>
          drawText(cell[line] ?? '', size, edges[at] + padding, baseline(top, CELL)),
        ),
        ...edges.map((x) => rule(x, top, x, top - height)),
        line === 0 ? across(top) : '',
        line === length - 1 ? across(top - height) : '',
      ].join('\n'),
  }))
}

function tableRows({ widths, rows }: Table): Group[] {
  const whole = widths.reduce((sum, width) => sum + width)
  const edges = [PAGE.margin]
  for (const width of widths) edges.push(edges.at(-1)! + (BODY.width * width) / whole)
  const [head, ...others] = rows.map((row) => rowLines(row, edges))
  return [{ lines: head }, ...others.map((lines) => ({ lines, head }))]
}

const heightOf = (lines: Line[]) => lines.reduce((sum, line) => sum + line.height, 0)

/**
 * What is drawn on each page. A group is split only if no page could hold it whole. The pages after
 * the first have `mark` in their margin, and several are numbered.
 */
function paginate(groups: Group[], mark: string) {
  const pages: string[][] = []
  let room = 0
  function add(line: Line) {
    pages.at(-1)!.push(line.draw(PAGE.margin + room))
    room -= line.height
  }
  for (const { lines, head = [] } of groups) {
    const height = heightOf(lines)
    if (height > room && height + heightOf(head) <= BODY.height) room = 0
    for (const line of lines) {
      if (line.height > room) {
        const top = PAGE.height - PAGE.margin / 2
        pages.push(['0.5 w', pages.length ? drawText(mark, CELL.size, PAGE.margin, top) : ''])
        room = BODY.height
        head.forEach(add)
      }
      add(line)
    }
  }
  const numbers = pages.map((_, at) => `第${at + 1}页，共${pages.length}页`)
  return pages.map((drawings, at) => {
    const [number] = pages.length > 1 ? textLines(numbers[at], CELL, true) : []
    return [...drawings, number?.draw(PAGE.margin)].join('\n')
  })
}

/** The file around its numbered objects, with the table of where each begins. */
function assemble(objects: string[]) {
  let file = '%PDF-1.5\n'
  let table = '0000000000 65535 f \n'
  objects.forEach((object, at) => {
    table += `${String(file.length).padStart(10, '0')} 00000 n \n`
    file += `${at + 1} 0 obj\n${object}\nendobj\n`
  })
  const size = objects.length + 1
  const trailer = `trailer\n<< /Size ${size} /Root 1 0 R >>\nstartxref\n${file.length}\n%%EOF\n`
  return `${file}xref\n0 ${size}\n${table}${trailer}`
}

/**
 * Paragraphs and tables under a centred title, as a PDF file (which is all ASCII) of A4 pages. By
 * its `mark`, a further page is known when the sheets lie apart.
 */
export function pdfDocument(title: string, blocks: (string | Table)[], mark = title): string {
  const groups = blocks.flatMap((block) =>
    typeof block === 'string' ? { lines: textLines(block, TEXT) } : tableRows(block),
  )
  const pages = paginate([{ lines: textLines(title, TITLE, true) }, ...groups], mark)
  const lacking = new Set(pages.join('').match(LACKING))
  const codes = new Map([...lacking].map((char, at) => [char, at.toString(16).padStart(2, '0')]))
  // The catalogue, the list of pages and the fonts come first; then two objects for each page.
  const numberOf = (page: number) => 8 + 2 * page
  const kids = pages.map((_, at) => `${numberOf(at)} 0 R`).join(' ')

  return assemble([
    '<< /Type /Catalog /Pages 2 0 R >>',
    `<< /Type /Pages /Kids [${kids}] /Count ${pages.length} >>`,
    CHINESE_FONT,
    LATIN_FONT,
    gapFont(6),
    gapMeanings(codes),
    SYMBOL_FONT,
    ...pages.flatMap((drawing, at) => [
      `<< /Type /Page /Parent 2 0 R /MediaBox [0 0 ${PAGE.width} ${PAGE.height}]
        /Contents ${numberOf(at) + 1} 0 R
        /Resources << /Font << /Song 3 0 R /Latin 4 0 R /Gap 5 0 R /Symbol 7 0 R >> >> >>`,
      stream(drawing.replace(LACKING, (char) => codes.get(char)!)),
    ]),
  ])
}
