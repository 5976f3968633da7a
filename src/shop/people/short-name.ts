/** A nickname where there is little room. */
export function shortName(name?: string | number | null): string {
  const letters = [...String(name ?? '')]
  return letters.length > 7 ? `${letters.slice(0, 7).join('')}...` : letters.join('')
}
