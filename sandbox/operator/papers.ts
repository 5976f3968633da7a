import { html } from 'hono/html'
import { linkToFile } from '../uploads'

/**
 * Returns links to uploaded papers. The keys of `names` are the texts of the links, the values are the names of the
 * files. Several names are separated by ",".
 */
export const linksToPapers = (names: Record<string, string | undefined>) =>
  Object.entries(names).flatMap(([text, all]) =>
    (all || '')
      .split(',')
      .filter(Boolean)
      .map((name) => html`<a href="${linkToFile(name)}" target="_blank" rel="noopener">${text}</a> `),
  )
