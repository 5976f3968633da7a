/** Cuts a nickname after 7 characters, for places with little room. */
export function shortenName(name?: string | number | null): string {
  const letters = [...String(name ?? '')]
  return letters.length > 7 ? `${letters.slice(0, 7).join('')}...` : letters.join('')
}
