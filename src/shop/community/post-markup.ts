import { imageUrl } from '@/utils/image-url'

/** Matches the tags that a post may contain, and every other "<". */
const allowedTags =
  /<(?:(br|\/?(?:a|b|strong|i|em|u|span|p|div|h[1-6]|[uo]l|li))(?=[\s/>])[^<>]*>|img\s(?:[^<>]*\s)?src=(["'])([^<>]*?)\2[^<>]*>|)/gi

/**
 * Returns a post's text as safe HTML. Only paragraphs, lists, bold text and pictures work. Everything else is shown as
 * it was typed.
 */
export const safePostHtml = (text?: string | null): string =>
  String(text ?? '')
    .replace(allowedTags, (mark, tag, _, source) => {
      if (tag) return `<${tag}>`
      const picture = imageUrl(source)
      return picture ? `<img src="${picture}" alt="" style="max-width:100%;height:auto">` : `&lt;${mark.slice(1)}`
    })
    .replace(/\s*(<\/?(?:p|div|h\d|[uo]l|li)>)\s*/gi, '$1') // removes line breaks around tags that start a new line anyway
    .replace(/\r?\n/g, '<br/>')

const entities: Record<string, string> = { lt: '<', gt: '>', quot: '"', '#39': "'", nbsp: ' ', amp: '&' }

/** Converts a post's HTML back to the text that its author typed. */
export const toTypedText = (markup?: string | null): string =>
  String(markup ?? '')
    .replace(/<br ?\/?>|<\/(?:p|div)>(?!$)/gi, '\n')
    .replace(/<\/?(?:p|div|span)(?:\s[^<>]*)?>/gi, '')
    .replace(/&(lt|gt|quot|#39|nbsp|amp);/g, (_, sign) => entities[sign])
