/** The back end writes some texts with entities ("&amp;"). What looks like a tag is text, too. */
export const decodeEntities = (text: string): string =>
  new DOMParser().parseFromString(text.replaceAll('<', '&lt;'), 'text/html').body.textContent
