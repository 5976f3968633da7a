import { readFileSync } from 'node:fs'
import { prepareZXingModule, readBarcodes } from 'zxing-wasm/reader'

// The code reader's program is taken from its package. By default, the reader would download it.
const program = readFileSync('node_modules/zxing-wasm/dist/reader/zxing_reader.wasm')
prepareZXingModule({ overrides: { wasmBinary: program.buffer } })

/** Returns the texts of all QR codes and barcodes in a picture, as another phone would read them. */
export const readCodes = async (picture: Uint8Array) => (await readBarcodes(picture)).map(({ text }) => text)
