import { pictureRootPath } from '../pictures/picture-urls'
import { pictureRoutes } from '../pictures'
import { loadSharp } from '../pictures/paint'
import { demoDocuments } from '../world'

/** Shrinks a picture to 32 × 20 px. This removes the small changes that a phone makes when it saves a picture. */
const shrinkPicture = async (sharp: NonNullable<Awaited<ReturnType<typeof loadSharp>>>, picture: Uint8Array) =>
  sharp(Buffer.from(picture)).resize(32, 20, { fit: 'fill' }).ensureAlpha().raw().toBuffer()

function averageDifference(one: Buffer, other: Buffer) {
  const sum = one.reduce((sum, value, index) => sum + Math.abs(value - (other[index] ?? 255)), 0)
  return sum / one.length
}

/**
 * Returns the demo document, such as an identity card, that a picture shows. `undefined` for any other picture, since
 * the sandbox can't read real papers.
 */
export async function recognizeDocument(picture: Uint8Array) {
  const sharp = await loadSharp()
  const seen = sharp && (await shrinkPicture(sharp, picture).catch(() => undefined))
  if (!seen) return undefined
  for (const card of demoDocuments) {
    const drawn = await pictureRoutes.request(card.picture.replace(pictureRootPath, '/'))
    const expected = await shrinkPicture(sharp, new Uint8Array(await drawn.arrayBuffer()))
    if (averageDifference(seen, expected) < 8) return card
  }
  return undefined
}
