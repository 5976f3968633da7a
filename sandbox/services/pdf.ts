/**
 * Builds a one-page PDF by hand, as one string of numbered objects followed by the table of their
 * byte offsets. Callers measure `y` downwards, whereas PDF measures it upwards, so on a page 420
 * high a `y` of 100 is written as 320.
 */
interface PdfText {
  text: string
  x: number
  /** Distance from the top of the page, in points. */
  y: number
  size?: number
}

const pageSize = [595, 420]

/**
 * Gives big-endian codes, as the font's encoding expects: "中" becomes 4e2d. Hex digits also need
 * no escaping inside a PDF string.
 */
const utf16Hex = (text: string) => Buffer.from(text, 'utf16le').swap16().toString('hex')

/**
 * Draws a page of words and horizontal lines as a PDF. The file contains no font: PDF viewers have their own for
 * Chinese text.
 */
export function drawPdf(texts: PdfText[], lines: number[]): Uint8Array<ArrayBuffer> {
  const [width, height] = pageSize
  const drawn = [
    ...lines.map((y) => `0.6 G 36 ${height - y} m ${width - 36} ${height - y} l S`),
    ...texts.map(({ text, x, y, size = 11 }) => `BT /F1 ${size} Tf ${x} ${height - y} Td <${utf16Hex(text)}> Tj ET`),
  ].join('\n')
  // The position in this array sets the object's number, so moving an entry breaks references such
  // as `5 0 R`.
  const objects = [
    '<< /Type /Catalog /Pages 2 0 R >>',
    '<< /Type /Pages /Kids [3 0 R] /Count 1 >>',
    `<< /Type /Page /Parent 2 0 R /MediaBox [0 0 ${width} ${height}] /Contents 4 0 R /Resources << /Font << /F1 5 0 R >> >> >>`,
    `<< /Length ${drawn.length} >>\nstream\n${drawn}\nendstream`,
    '<< /Type /Font /Subtype /Type0 /BaseFont /STSong-Light /Encoding /UniGB-UCS2-H /DescendantFonts [6 0 R] >>',
    '<< /Type /Font /Subtype /CIDFontType0 /BaseFont /STSong-Light /CIDSystemInfo << /Registry (Adobe) /Ordering (GB1) /Supplement 2 >> /FontDescriptor 7 0 R /DW 1000 /W [1 95 500] >>',
    '<< /Type /FontDescriptor /FontName /STSong-Light /Flags 6 /FontBBox [-25 -254 1000 880] /ItalicAngle 0 /Ascent 880 /Descent -120 /CapHeight 880 /StemV 93 >>',
  ]
  let file = '%PDF-1.4\n'
  // The offset must be read before the object is appended. The first is 9, the length of the
  // header.
  const offsets = objects.map((object, index) => {
    const offset = file.length
    file += `${index + 1} 0 obj\n${object}\nendobj\n`
    return offset
  })
  // Each entry must be exactly 20 bytes long, including the space before the line break.
  const table = offsets.map((offset) => `${String(offset).padStart(10, '0')} 00000 n \n`).join('')
  const size = objects.length + 1
  const end = `xref\n0 ${size}\n0000000000 65535 f \n${table}trailer\n<< /Size ${size} /Root 1 0 R >>\nstartxref\n${file.length}\n%%EOF\n`
  // Latin-1 writes one byte per character, which keeps the string offsets valid as byte offsets.
  return new Uint8Array(Buffer.from(file + end, 'latin1'))
}
