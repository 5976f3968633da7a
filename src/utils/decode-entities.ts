/**
 * Decodes entities such as "&amp;", which the back end uses in some texts. Anything that looks like a tag stays text.
 */
export const decodeEntities = (text: string | number): string =>
  new DOMParser().parseFromString(String(text).replaceAll('<', '&lt;'), 'text/html').body.textContent
