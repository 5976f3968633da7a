/** Converts HTML from the retailer's editor to plain text, with a line for each paragraph. */
export function textOfMarkup(markup: string): string {
  const lines = String(markup).replace(/<br[^<>]*>|<\/(?:p|div|li|h\d)>/gi, '$&\n')
  return new DOMParser().parseFromString(lines, 'text/html').body.textContent.trim()
}
