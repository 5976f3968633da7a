import { readFileSync } from 'node:fs'
import { Hono } from 'hono'
import { liveStatuses } from '@/api/codes/live'
import { isOnAir, isLivePaused, liveRooms, liveStatusOf, type LiveRoom } from '../world'

/** A whole minute, so that the clock in the films shows the right second. */
const filmSeconds = 60
const pieceLength = 2
const piecesPerRound = filmSeconds / pieceLength
/**
 * Time at which all live streams began. Times within a stream are counted from this time, so that the numbers stay
 * small.
 */
const beginning = Date.UTC(2026, 0, 1)

interface Film {
  head: Buffer
  pieces: Buffer[]
  /** Time units per second, first of the picture, then of the sound. */
  timescales: number[]
}

/**
 * Reads a film and splits it into its header and its pieces. Each piece starts with a table (`moof`), followed by its
 * content.
 */
function readFilm(name: string): Film {
  const content = readFileSync(new URL(`${name}.mp4`, import.meta.url))
  const starts: number[] = []
  for (let offset = 0; offset < content.length; offset += content.readUInt32BE(offset))
    if (content.toString('latin1', offset + 4, offset + 8) === 'moof') starts.push(offset)
  const head = content.subarray(0, starts[0])
  return {
    head,
    pieces: starts.map((start, index) => content.subarray(start, starts[index + 1])),
    timescales: offsetsOf(head, 'mdhd').map((offset) => head.readUInt32BE(offset + 16)),
  }
}

function offsetsOf(content: Buffer, name: string) {
  const offsets: number[] = []
  for (let offset = content.indexOf(name); offset >= 0; offset = content.indexOf(name, offset + 4)) offsets.push(offset)
  return offsets
}

/**
 * Returns a piece of the endless live stream, which repeats a film of one minute. Players need rising times, so the
 * minutes that have passed are added to those in the piece.
 */
function streamPieceAt({ pieces, timescales }: Film, number: number) {
  const piece = Buffer.from(pieces[number % piecesPerRound])
  const table = piece.subarray(0, piece.readUInt32BE(0))
  const passed = Math.floor(number / piecesPerRound) * filmSeconds
  offsetsOf(table, 'tfdt').forEach((offset, track) => {
    table.writeBigUInt64BE(table.readBigUInt64BE(offset + 8) + BigInt(passed * timescales[track]), offset + 8)
  })
  return piece
}

const films = new Map<string, Film>()
/**
 * Ids of the stores whose live rooms show the film of an orchard, since they sell food or kitchen goods. All other
 * rooms show the film of a studio.
 */
const orchardStores = [1002, 1003, 1004, 1008]
function filmOf({ storeId }: LiveRoom) {
  const name = orchardStores.includes(storeId) ? 'orchard' : 'studio'
  if (!films.has(name)) films.set(name, readFilm(name))
  return films.get(name)!
}

function makePlaylist(first: number, count: number, isWhole: boolean) {
  const pieces = Array.from({ length: count }, (_, index) => `#EXTINF:${pieceLength},\n${first + index}.m4s`)
  return [
    '#EXTM3U',
    '#EXT-X-VERSION:7',
    `#EXT-X-TARGETDURATION:${pieceLength}`,
    `#EXT-X-MEDIA-SEQUENCE:${first}`,
    '#EXT-X-MAP:URI="head.mp4"',
    ...pieces,
    ...(isWhole ? ['#EXT-X-ENDLIST'] : []),
  ].join('\n')
}

const shownPieces = 6
const makeLivePlaylist = () =>
  makePlaylist(Math.floor((Date.now() - beginning) / 1000 / pieceLength) - shownPieces + 1, shownPieces, false)

/**
 * Sends the playlists and pieces of live rooms. Examples: `8001/live.m3u8` is the live stream of room 8001,
 * `8005/replay1.m3u8` the first part of a recording.
 */
export const liveFilmRoutes = new Hono().get('/:id/:file', (c) => {
  const { id, file } = c.req.param()
  const room = liveRooms.find((room) => room.id === Number(id))
  const [, name, kind] = /^(\w+)\.(m3u8|mp4|m4s)$/.exec(file) ?? []
  if (!room || !kind) return c.notFound()
  c.header('access-control-allow-origin', '*')
  if (kind === 'm3u8') {
    const isOpen = name === 'live' ? isOnAir(room) && !isLivePaused(room) : liveStatusOf(room) === liveStatuses.ended
    if (!isOpen) return c.notFound()
    c.header('cache-control', 'no-cache')
    c.header('content-type', 'application/vnd.apple.mpegurl')
    // Each part of a recording begins at another second of the film, so that the parts look different.
    const first = Number(name.replace('replay', '')) * 10
    return c.body(name === 'live' ? makeLivePlaylist() : makePlaylist(first, piecesPerRound, true))
  }
  const film = filmOf(room)
  const content = kind === 'mp4' ? film.head : streamPieceAt(film, Number(name) || 0)
  c.header('cache-control', 'public, max-age=60')
  c.header('content-type', 'video/mp4')
  return c.body(content as Uint8Array<ArrayBuffer>)
})
