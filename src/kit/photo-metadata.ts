const [exif, iptc, picture] = [0xe1, 0xed, 0xda]

/**
 * Removes the private data that phones write into a JPEG photo, such as where it was taken. Only the number that says
 * how to rotate the photo is kept. Other kinds of files stay as they are.
 */
export async function withoutPrivateData(file: Blob): Promise<Blob> {
  if (file.type !== 'image/jpeg') return file
  const photo = new DataView(await file.arrayBuffer())
  const keptParts: BlobPart[] = [file.slice(0, 2)]
  let offset = 2
  // Each part of a JPEG file begins with 0xff and a byte for its type. Its length follows.
  while (offset + 4 < photo.byteLength && photo.getUint8(offset) === 0xff && photo.getUint8(offset + 1) !== picture) {
    const kind = photo.getUint8(offset + 1)
    const end = offset + 2 + photo.getUint16(offset + 2)
    if (kind !== exif && kind !== iptc) keptParts.push(file.slice(offset, end))
    else if (rotationIn(photo, offset) > 1) keptParts.push(exifWithRotation(rotationIn(photo, offset)))
    offset = end
  }
  return new Blob([...keptParts, file.slice(offset)], { type: file.type })
}

/**
 * Returns the number that says how to rotate the photo, from 1 to 8. 1 means upright, and 0 that there is no such
 * number.
 */
function rotationIn(photo: DataView, segment: number) {
  const start = segment + 10
  try {
    if (photo.getUint32(segment + 4) !== 0x45786966) return 0 // the letters "Exif"
    const isLittle = photo.getUint16(start) === 0x4949
    const list = start + photo.getUint32(start + 4, isLittle)
    for (let row = list + 2, left = photo.getUint16(list, isLittle); left > 0; row += 12, left--)
      if (photo.getUint16(row, isLittle) === 0x112) return photo.getUint16(row + 8, isLittle)
  } catch {
    // The data end too early.
  }
  return 0
}

/** Returns a part of a JPEG file that says how to rotate the photo, and nothing else. */
function exifWithRotation(rotation: number) {
  const digits = `ffe1 0022 457869660000 4d4d002a00000008 0001 0112000300000001000${rotation}0000 00000000`
  return Uint8Array.from(digits.match(/\w\w/g)!, (byte) => parseInt(byte, 16))
}
