/**
 * Loads the library that turns SVGs into bitmaps, which phones draw five times as fast. Returns `undefined` on machines
 * that the library doesn't support. These send the SVGs instead.
 */
export const loadSharp = () =>
  import('sharp').then(
    (module) => module.default,
    () => undefined,
  )

export const toDataUrl = (type: string, content: Uint8Array) =>
  `data:${type};base64,${Buffer.from(content).toString('base64')}`
