import { imageUrl } from '@/utils/image-url'

/** What lays a text out, pictures with their address, and every other "<". */
const marks =
  /<(?:(br|\/?(?:a|b|strong|i|em|u|span|p|div|h[1-6]|[uo]l|li))(?=[\s/>])[^<>]*>|img\s(?:[^<>]*\s)?src=(["'])([^<>]*?)\2[^<>]*>|)/gi

/**
 * What a member has written, or what the retailer's editor has made of it: paragraphs, lists, bold and pictures work,
 * without anything else that their tags carry. The rest reads as it was typed.
 */
export const postMarkup = (text?: string | null): string =>
  String(text ?? '')
    .replace(marks, (mark, tag, _, source) => {
      if (tag) return `<${tag}>`
      const picture = imageUrl(source)
      return picture ? `<img src="${picture}" alt="" style="max-width:100%;height:auto">` : `&lt;${mark.slice(1)}`
    })
    .replace(/\s*(<\/?(?:p|div|h\d|[uo]l|li)>)\s*/gi, '$1') // such lines break by themselves
    .replace(/\r?\n/g, '<br/>')

const signs: Record<string, string> = { lt: '<', gt: '>', quot: '"', '#39': "'", nbsp: ' ', amp: '&' }

/** The same text as its author typed it. */
export const typedText = (markup?: string | null): string =>
  String(markup ?? '')
    .replace(/<br ?\/?>|<\/(?:p|div)>(?!$)/gi, '\n')
    .replace(/<\/?(?:p|div|span)(?:\s[^<>]*)?>/gi, '')
    .replace(/&(lt|gt|quot|#39|nbsp|amp);/g, (_, sign) => signs[sign])
