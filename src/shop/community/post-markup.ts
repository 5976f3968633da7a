/** "<br>", bold, pictures with their address, and every other "<". */
const marks = /<(?:(br) ?\/?>|(\/?(?:b|strong)>)|img\b[^>]*?\ssrc="(https:\/\/[^"<>\s]+)"[^>]*>|)/gi

/**
 * What a member has written, as markup: line breaks, bold and https pictures work, everything else reads as it was
 * typed.
 */
export const postMarkup = (text?: string | null): string =>
  String(text ?? '')
    .replace(marks, (_, lineBreak, bold, picture) => {
      if (lineBreak) return '<br/>'
      if (bold) return `<${bold}`
      return picture ? `<img src="${picture}" alt="" style="max-width:100%;height:auto">` : '&lt;'
    })
    .replace(/\r?\n/g, '<br/>')

const signs: Record<string, string> = { lt: '<', gt: '>', quot: '"', amp: '&' }

/** The same text as its author typed it. */
export const typedText = (markup?: string | null): string =>
  String(markup ?? '')
    .replace(/<br ?\/?>/gi, '\n')
    .replace(/&(lt|gt|quot|amp);/g, (_, sign) => signs[sign])
