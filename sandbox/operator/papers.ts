import { html } from 'hono/html'
import { linkTo } from '../uploads'

/**
 * Makes links to uploaded papers. `names` has the file names by the text of their link; several files are separated by
 * ",".
 */
export const papers = (names: Record<string, string | undefined>) =>
  Object.entries(names).flatMap(([text, all]) =>
    (all || '')
      .split(',')
      .filter(Boolean)
      .map((name) => html`<a href="${linkTo(name)}" target="_blank" rel="noopener">${text}</a> `),
  )
