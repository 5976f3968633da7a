/** Phones draw ready pictures five times as fast as SVG. Where sharp has no build for a machine, they get the SVG. */
export const loadSharp = () =>
  import('sharp').then(
    (module) => module.default,
    () => undefined,
  )

export const dataUrl = (type: string, content: Uint8Array) =>
  `data:${type};base64,${Buffer.from(content).toString('base64')}`
