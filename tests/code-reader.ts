import { readFileSync } from 'node:fs'
import { prepareZXingModule, readBarcodes } from 'zxing-wasm/reader'

// By itself it would fetch its program from the network.
const program = readFileSync('node_modules/zxing-wasm/dist/reader/zxing_reader.wasm')
prepareZXingModule({ overrides: { wasmBinary: program.buffer } })

/** What another phone reads from a picture. */
export const codesIn = async (picture: Uint8Array) => (await readBarcodes(picture)).map(({ text }) => text)
