/**
 * Returns the plain text of an HTML message, with "[图片]" in place of pictures. Nothing in the message is loaded or run.
 */
export function plainText(markup?: string | null): string {
  const { body } = new DOMParser().parseFromString(markup ?? '', 'text/html')
  for (const picture of body.querySelectorAll('img')) picture.replaceWith('[图片]')
  return body.textContent.trim()
}
