const PAGE = { width: 595, height: 842, margin: 72 }
const TITLE_SIZE = 22
const TEXT_SIZE = 13
const LINE_HEIGHT = 28
const LINE_LENGTH = Math.floor((PAGE.width - 2 * PAGE.margin) / TEXT_SIZE)

/** One of the Chinese fonts that PDF readers bring along, so none has to be embedded. */
const CHINESE_FONT = `<< /Type /Font /Subtype /Type0 /BaseFont /STSong-Light /Encoding /UniGB-UTF16-H
  /DescendantFonts [<< /Type /Font /Subtype /CIDFontType0 /BaseFont /STSong-Light
    /CIDSystemInfo << /Registry (Adobe) /Ordering (GB1) /Supplement 4 >>
    /FontDescriptor << /Type /FontDescriptor /FontName /STSong-Light /Flags 6 /ItalicAngle 0
      /FontBBox [-25 -254 1000 880] /Ascent 880 /Descent -120 /CapHeight 880 /StemV 93 >> >>] >>`

const LATIN_FONT = '<< /Type /Font /Subtype /Type1 /BaseFont /Helvetica >>'

/** Written in hexadecimal, no text can be mistaken for a drawing command. */
function drawText(text: string, size: number, x: number, y: number) {
  const runs = [...text.matchAll(/([ -~]+)|[^ -~]+/g)].map(([run, latin]) =>
    latin
      ? `/Latin ${size} Tf <${Buffer.from(run).toString('hex')}> Tj`
      : `/Song ${size} Tf <${Buffer.from(run, 'utf16le').swap16().toString('hex')}> Tj`,
  )
  return `BT ${x} ${y} Td ${runs.join(' ')} ET`
}

const wrap = (paragraph: string) => paragraph.match(new RegExp(`.{1,${LINE_LENGTH}}`, 'gu')) ?? ['']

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

/** An A4 page of text under a centred title, as a PDF file (which is all ASCII). */
export function pdfPage(title: string, paragraphs: string[]): string {
  const { width, height, margin } = PAGE
  const top = height - margin - TITLE_SIZE
  const drawing = [
    drawText(title, TITLE_SIZE, (width - title.length * TITLE_SIZE) / 2, top),
    ...paragraphs
      .flatMap(wrap)
      .map((line, at) => drawText(line, TEXT_SIZE, margin, top - (at + 2) * LINE_HEIGHT)),
  ].join('\n')

  return assemble([
    '<< /Type /Catalog /Pages 2 0 R >>',
    '<< /Type /Pages /Kids [3 0 R] /Count 1 >>',
    `<< /Type /Page /Parent 2 0 R /MediaBox [0 0 ${width} ${height}] /Contents 4 0 R
      /Resources << /Font << /Song 5 0 R /Latin 6 0 R >> >> >>`,
    `<< /Length ${drawing.length} >>\nstream\n${drawing}\nendstream`,
    CHINESE_FONT,
    LATIN_FONT,
  ])
}
