/**
 * Converts a CSS gradient, such as "linear-gradient(270deg, #ff774d 0%, red 100%)", into an SVG gradient for an icon
 * that is 24 units wide.
 */
export function toSvgGradient(text: string) {
  const parts = text.slice(text.indexOf('(') + 1, text.lastIndexOf(')')).split(/,(?![^(]*\))/)
  const degrees = parts[0].endsWith('deg') ? parseFloat(parts.shift()!) : 180
  const x = Math.sin((degrees * Math.PI) / 180)
  const y = -Math.cos((degrees * Math.PI) / 180)
  const reach = 12 * (Math.abs(x) + Math.abs(y))
  return {
    line: { x1: 12 - x * reach, y1: 12 - y * reach, x2: 12 + x * reach, y2: 12 + y * reach },
    stops: parts.map((part, index) => {
      const [, color, offset = `${(100 * index) / (parts.length - 1)}%`] = /^(.*?)(?:\s+([\d.]+%))?$/.exec(part.trim())!
      return { color, offset }
    }),
  }
}
