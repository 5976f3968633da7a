// @vitest-environment node
import { expect, test } from 'vitest'
import { withoutPrivateData } from './photo-metadata'

/**
 * The length counts its own two bytes but not the marker, so three bytes of content give 5. Its
 * high byte is fixed at 0, which limits the content to 253 bytes.
 */
const segment = (kind: number, ...content: number[]) => [0xff, kind, 0, content.length + 2, ...content]
const bytesOf = (words: string) => [...new TextEncoder().encode(words)]
const photoOf = (...segments: number[][]) => [0xff, 0xd8, ...segments.flat(), ...segment(0xda, 1), 7, 8, 9, 0xff, 0xd9]
const cleanedBytesOf = async (bytes: number[], type = 'image/jpeg') => [
  ...new Uint8Array(await (await withoutPrivateData(new Blob([new Uint8Array(bytes)], { type }))).arrayBuffer()),
]

const hexBytes = (digits: string) => digits.match(/\w\w/g)!.map((byte) => parseInt(byte, 16))

/** Returns the data that an iPhone writes into a photo: how to rotate it, and where it was taken. */
const exifData = (rotation: number) => [
  ...hexBytes(
    `45786966 0000 49492a0008000000 0200 1201030001000000 0${rotation}000000 2588040001000000 26000000 00000000`,
  ),
  ...bytesOf('31.23N 121.47E'),
]

test('removes the location from a photo, but not its rotation', async () => {
  const profile = segment(0xe2, 1, 2, 3)
  // Both 0xe1 parts are removed, but only the first begins with "Exif" and so leaves a rotation
  // behind.
  const taken = photoOf(
    segment(0xe1, ...exifData(6)),
    profile,
    segment(0xe1, ...bytesOf('http://ns.adobe.com/xap/ 31.23N')),
  )
  const sent = await cleanedBytesOf(taken)
  expect(String.fromCharCode(...sent)).not.toContain('31.23')
  // Holds the same rotation, 6, but in the byte order 4d4d, whereas the photo had 4949. The second
  // row, which led to the location, is gone.
  const turned = hexBytes('45786966 0000 4d4d002a00000008 0001 011200030000000100060000 00000000')
  expect(sent).toEqual(photoOf(segment(0xe1, ...turned), profile))
  // Rotation 1 means upright, so nothing replaces the removed part.
  expect(await cleanedBytesOf(photoOf(segment(0xe1, ...exifData(1)), profile))).toEqual(photoOf(profile))
})

test('broken JPEG photos and files of other types stay unchanged', async () => {
  expect(await cleanedBytesOf([1, 2, 3], 'image/png')).toEqual([1, 2, 3])
  // Too short for the loop to run even once, so the two slices are simply joined again.
  expect(await cleanedBytesOf([0xff, 0xd8, 0xff])).toEqual([0xff, 0xd8, 0xff])
})
