/**
 * Builds SVG markup as plain strings, into which `makeSvg` and `makeGradient` insert their
 * arguments unchanged, so text has to go through `escapeXml` first, which turns `&` into `&#38;`.
 */
export const escapeXml = (text: string) => text.replace(/[<>&"']/g, (sign) => `&#${sign.charCodeAt(0)};`)

export const makeSvg = (width: number, height: number, content: string) =>
  `<svg xmlns="http://www.w3.org/2000/svg" xmlns:xlink="http://www.w3.org/1999/xlink" width="${width}" height="${height}" viewBox="0 0 ${width} ${height}">${content}</svg>`

/**
 * `direction` holds raw attributes. The default runs from the top left corner to the bottom right
 * one.
 */
export const makeGradient = (id: string, [from, to]: readonly string[], direction = 'x2="1" y2="1"') =>
  `<linearGradient id="${id}" ${direction}><stop stop-color="${from}"/><stop offset="1" stop-color="${to}"/></linearGradient>`

export const glowGradient =
  '<radialGradient id="glow"><stop stop-color="#fff" stop-opacity=".95"/><stop offset="1" stop-color="#fff" stop-opacity="0"/></radialGradient>'
export const shadeGradient =
  '<radialGradient id="shade"><stop stop-color="#3a2a1a" stop-opacity=".34"/><stop offset="1" stop-color="#3a2a1a" stop-opacity="0"/></radialGradient>'

export const systemFontAttribute = `font-family="system-ui,'PingFang SC','Noto Sans CJK SC',sans-serif"`
