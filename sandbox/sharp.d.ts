/** Types of the few functions that the sandbox uses. The package itself may be missing on a machine. */
declare module 'sharp' {
  interface Sharp {
    resize(width: number, height?: number, options?: { fit: 'fill' }): Sharp
    extract(region: { left: number; top: number; width: number; height: number }): Sharp
    /** Turns a photo upright, according to the way in which the camera was held. */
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
