import { randomBytes, randomInt } from 'node:crypto'
import { minute, now } from './clock'
import { dropRows, table } from './table'

export const puzzleSize = { width: 340, height: 175, piece: 50 }

/** Puzzle that keeps out robots: the shopper drags a piece into the gap of a picture. */
export interface Puzzle {
  id: string
  /** Distance of the gap from the left edge, in pixels. */
  left: number
  /** Distance of the gap from the top edge, in pixels. */
  top: number
  tries: number
  madeAt: number
}

const lifetime = 5 * minute
const tolerance = 5

export const puzzles = table<Puzzle>('puzzles', () => [])
const proofs = table<{ id: string; madeAt: number }>('puzzleProofs', () => [])

export function addPuzzle() {
  const { width, height, piece } = puzzleSize
  const puzzle = {
    id: randomBytes(12).toString('hex'),
    // The gap is never at the left edge, where the piece lies at the start.
    left: randomInt(2 * piece, width - piece),
    top: randomInt(8, height - piece - 8),
    tries: 0,
    madeAt: now(),
  }
  puzzles.push(puzzle)
  return puzzle
}

/**
 * Checks where the shopper has put the piece. Returns a proof if the place is right, or else `undefined`. Each puzzle
 * allows three attempts.
 */
export function checkPuzzleSolution(id: unknown, offset: unknown) {
  dropRows(puzzles, ({ madeAt, tries }) => now() - madeAt > lifetime || tries >= 3)
  const puzzle = puzzles.find((puzzle) => puzzle.id === id)
  if (!puzzle) return undefined
  puzzle.tries++
  if (!(Math.abs(Number(offset) - puzzle.left) <= tolerance)) return undefined
  dropRows(puzzles, (row) => row === puzzle)
  const proof = randomBytes(24).toString('hex')
  proofs.push({ id: proof, madeAt: now() })
  return proof
}

export function consumePuzzleProof(id: unknown) {
  dropRows(proofs, ({ madeAt }) => now() - madeAt > lifetime)
  const isValid = proofs.some((proof) => proof.id === id)
  dropRows(proofs, (proof) => proof.id === id)
  return isValid
}
