/** The back end writes some texts with entities ("&amp;"). What looks like a tag is text, too. */
export const decodeEntities = (text: string | number): string =>
  new DOMParser().parseFromString(String(text).replaceAll('<', '&lt;'), 'text/html').body.textContent
