import type { html } from 'hono/html'

/** A list of the operator page, and what the staff can do to each of its rows. `index.ts` gives it its place. */
export interface Section {
  title: string
  /** A `story` that looks at the page hears of its own requests alone. */
  rows: (story?: string) => Row[]
  /** What to say without rows; else the section is left out then. */
  empty?: string
}

type Row = {
  /** By column. */
  cells: Record<string, Cell>
} & (
  | { actions?: undefined }
  /** The buttons, by their texts. Only those that make sense now: an old page's button does nothing. */
  | {
      id: string | number
      actions: Record<string, (() => unknown) | undefined>
      /** Asked first, where nothing brings back what is gone. */
      question?: string
    }
)

/** Texts are escaped; markup is written with hono's `html`. */
type Cell = string | number | ReturnType<typeof html>
