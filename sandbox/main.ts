import { existsSync } from 'node:fs'
import { readFile, stat } from 'node:fs/promises'
import type { Server } from 'node:http'
import { extname, join, normalize } from 'node:path'
import { fileURLToPath } from 'node:url'
import { promisify } from 'node:util'
import { brotliCompress, constants, gzip } from 'node:zlib'
import { createAdaptorServer, type HttpBindings } from '@hono/node-server'
import { Hono } from 'hono'
import { app as sandbox } from './app'
import { localIpAddresses, acceptHttps } from './https'
import { findHandler } from './service'
import { isServicePath } from './service-path'
import { listenForSockets } from './sockets'

const builtAppFolder = fileURLToPath(new URL('../dist', import.meta.url))
if (!existsSync(join(builtAppFolder, 'index.html'))) {
  console.error('The app is not built yet: run "npm start", which builds it first.')
  process.exit(1)
}

const mediaTypes: Record<string, string> = {
  '.html': 'text/html; charset=utf-8',
  '.js': 'text/javascript; charset=utf-8',
  '.css': 'text/css; charset=utf-8',
  '.json': 'application/json',
  '.svg': 'image/svg+xml',
  '.png': 'image/png',
  '.webp': 'image/webp',
  '.jpg': 'image/jpeg',
  '.woff2': 'font/woff2',
  '.wasm': 'application/wasm',
  '.mp3': 'audio/mpeg',
}
const textFileName = /\.(html|js|css|json|svg|wasm)$/

type Encoding = 'br' | 'gzip' | ''

const compressors: Record<Encoding, (content: Buffer) => Promise<Buffer>> = {
  br: (content) => promisify(brotliCompress)(content, { params: { [constants.BROTLI_PARAM_QUALITY]: 9 } }),
  gzip: promisify(gzip),
  '': async (content) => content,
}

const compressedFiles = new Map<string, Promise<Buffer>>()

/** Reads a file of the built app and compresses it. The result is kept until the file changes. */
async function readCompressedFile(file: string, encoding: Encoding) {
  const { mtimeMs } = await stat(file)
  const key = `${file}|${mtimeMs}|${encoding}`
  if (!compressedFiles.has(key)) compressedFiles.set(key, readFile(file).then(compressors[encoding]))
  return { tag: `"${mtimeMs}"`, content: await compressedFiles.get(key)! }
}

const appServer = new Hono<{ Bindings: HttpBindings }>().all('*', async (c) => {
  const { path } = c.req
  if (isServicePath(path)) return sandbox.fetch(c.req.raw, c.env)
  const file = join(builtAppFolder, normalize(path === '/' ? '/index.html' : path))
  const accepted = textFileName.test(file) ? (c.req.header('accept-encoding') ?? '') : ''
  const encoding = accepted.includes('br') ? 'br' : accepted.includes('gzip') ? 'gzip' : ''
  try {
    const { tag, content } = await readCompressedFile(file, encoding)
    if (c.req.header('if-none-match') === tag) return c.body(null, 304)
    // Browsers may keep files in `assets/` for a year, since a hash of the content is part of each file's name.
    const isHashedFile = path.startsWith('/assets/')
    return c.body(content as Uint8Array<ArrayBuffer>, 200, {
      'content-type': mediaTypes[extname(file)] ?? 'application/octet-stream',
      'cache-control': isHashedFile ? 'public, max-age=31536000, immutable' : 'no-cache',
      etag: tag,
      vary: 'accept-encoding',
      ...(encoding && { 'content-encoding': encoding }),
    })
  } catch {
    return c.notFound()
  }
})

// Loads all services now, so that a faulty service is noticed at the start and not at a shopper's first request.
await findHandler('GET', '/')

// Stops the server library from replacing the global `Response`. Services return instances of this class, which would
// not be recognised after a replacement.
const httpServer = createAdaptorServer({ fetch: appServer.fetch, overrideGlobalObjects: false }) as Server
listenForSockets(httpServer)
acceptHttps(httpServer)

const port = Number(process.env.PORT ?? 8080)
httpServer.on('error', (error: NodeJS.ErrnoException) => {
  console.error(error.code === 'EADDRINUSE' ? `Port ${port} is in use: choose another with PORT=…` : error)
  process.exit(1)
})
httpServer.listen(port, () => {
  console.log(`Lumeno        http://localhost:${port}/`)
  if (localIpAddresses[0]) {
    console.log(`on a phone    https://${localIpAddresses[0]}:${port}/`)
    console.log('              (its browser warns once of a certificate that this machine made itself: go on)')
  }
  console.log(`operator page http://localhost:${port}/sandbox/`)
})
