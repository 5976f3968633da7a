/** The little that the sandbox asks of the package, which a machine may lack. */
declare module 'sharp' {
  interface Sharp {
    resize(width: number, height?: number, options?: { fit: 'fill' }): Sharp
    extract(region: { left: number; top: number; width: number; height: number }): Sharp
    /** Turns a photo as its camera was held. */
    rotate(): Sharp
    ensureAlpha(): Sharp
    raw(): Sharp
    png(options?: { compressionLevel: number }): Sharp
    webp(options: { quality: number; effort: number }): Sharp
    toBuffer(): Promise<Buffer>
    metadata(): Promise<{ width: number; height: number; orientation?: number }>
  }
  export default function sharp(input: Buffer, options?: { density: number }): Sharp
}
