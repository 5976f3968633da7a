/** The little that the sandbox asks of the package, which a machine may lack. */
declare module 'sharp' {
  interface Sharp {
    resize(width: number): Sharp
    png(options?: { compressionLevel: number }): Sharp
    webp(options: { quality: number; effort: number }): Sharp
    toBuffer(): Promise<Buffer>
  }
  export default function sharp(input: Buffer, options?: { density: number }): Sharp
}
