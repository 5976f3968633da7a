import { html } from 'hono/html'
import { linkTo } from '../uploads'

/** Pictures of papers by what they are called. Several of one kind are joined by ",". */
export const papers = (names: Record<string, string | undefined>) =>
  Object.entries(names).flatMap(([text, all]) =>
    (all || '')
      .split(',')
      .filter(Boolean)
      .map((name) => html`<a href="${linkTo(name)}" target="_blank" rel="noopener">${text}</a> `),
  )
