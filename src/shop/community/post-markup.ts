import { imageUrl } from '@/utils/image-url'

/** Line breaks, bold, paragraphs, pictures with their address, and every other "<". */
const marks = /<(?:(br|\/?(?:b|strong|p|span))(?=[\s/>])[^<>]*>|img\s(?:[^<>]*\s)?src=(["'])([^<>]*?)\2[^<>]*>|)/gi

/**
 * What a member has written, or what the retailer's editor has made of it: line breaks, bold, paragraphs and pictures
 * work, without anything else that their tags carry. The rest reads as it was typed.
 */
export const postMarkup = (text?: string | null): string =>
  String(text ?? '')
    .replace(marks, (mark, tag, _, source) => {
      if (tag) return `<${tag}>`
      const picture = imageUrl(source)
      return picture ? `<img src="${picture}" alt="" style="max-width:100%;height:auto">` : `&lt;${mark.slice(1)}`
    })
    .replace(/\r?\n/g, '<br/>')

const signs: Record<string, string> = { lt: '<', gt: '>', quot: '"', amp: '&' }

/** The same text as its author typed it. */
export const typedText = (markup?: string | null): string =>
  String(markup ?? '')
    .replace(/<br ?\/?>|<\/p>(?!$)/gi, '\n')
    .replace(/<\/?(?:p|span)(?:\s[^<>]*)?>/gi, '')
    .replace(/&(lt|gt|quot|amp);/g, (_, sign) => signs[sign])
