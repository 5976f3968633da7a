/** What a message says, on one line. Nothing in it is loaded or run. */
export function plainText(markup?: string | null): string {
  const { body } = new DOMParser().parseFromString(markup ?? '', 'text/html')
  for (const picture of body.querySelectorAll('img')) picture.replaceWith('[图片]')
  return body.textContent.trim()
}
