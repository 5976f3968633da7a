import type { html } from 'hono/html'

/**
 * A section of the operator's page: a table with buttons in its rows. The order of the sections is set in `index.ts`.
 */
export interface Section {
  title: string
  /**
   * Returns the rows of the table. `story` is the name of the shopper story that opens the page, if any. A story sees
   * only its own requests.
   */
  rows: (story?: string) => Row[]
  /** Text shown if there are no rows. If missing, a section without rows is hidden. */
  empty?: string
}

type Row = {
  /** Content of the cells, by the title of their column. */
  cells: Record<string, Cell>
} & (
  | { actions?: undefined }
  /**
   * A row with buttons. `actions` has the function of each button by the button's text. If the function is `undefined`,
   * the button is hidden, and does nothing on a page that was opened earlier.
   */
  | {
      id: string | number
      actions: Record<string, (() => unknown) | undefined>
      /** Question that the staff must confirm before an action that can't be undone. */
      question?: string
    }
)

/** Content of a cell. Texts are escaped; markup must be written with hono's `html`. */
type Cell = string | number | ReturnType<typeof html>
