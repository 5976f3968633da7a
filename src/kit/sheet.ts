import { openDialog } from './open-dialog'

export interface SheetOptions {
  title: string
  text?: string
  choices: string[]
  /** Placeholder of a field whose text is an answer too. */
  field?: string
}

/** Lets the shopper choose, over all pages. Resolves with the choice or the typed text, or with nothing when closed. */
export async function openSheet(options: SheetOptions): Promise<string | undefined> {
  const { default: KitSheet } = await import('./KitSheet.vue')
  return openDialog<string>(KitSheet, options)
}
