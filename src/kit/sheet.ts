import { openDialog } from './open-dialog'

export interface SheetOptions {
  title: string
  text?: string
  choices: string[]
  /** Placeholder of a text field. If set, the shopper can type a text instead of choosing. */
  field?: string
}

/**
 * Shows a list of choices above all pages. Resolves with the choice or the typed text, or with `undefined` if the
 * shopper closes the list.
 */
export async function openSheet(options: SheetOptions): Promise<string | undefined> {
  const { default: KitSheet } = await import('./KitSheet.vue')
  return openDialog<string>(KitSheet, options)
}
