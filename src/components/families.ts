import type { useOpenRow } from './cell/use-open-row'
import { createFamily } from './family'

export interface TabPane {
  readonly title: string | number
  readonly count: string | number | null
  readonly badge: string | number | null
  readonly sort?: 'none' | 'up' | 'down'
  readonly paneKey: string | number
  readonly disabled: boolean
  readonly element: HTMLElement | null
}
export const tabsParent = createFamily<
  {
    /** All panes stand one under the other. */
    readonly isStacked: boolean
    readonly lazyRender: boolean
    isShown: (pane: TabPane) => boolean
    /** A finger is drawing it into sight. */
    isDrawnIn: (pane: TabPane) => boolean
  },
  TabPane
>('tabsParent')

export interface MenuOption {
  text: string
  value: string | number | null
  /** Shown as the title once the option is chosen, instead of its text. */
  alias?: string
}
export interface MenuItem {
  readonly itemKey: string | number
  readonly value?: MenuOption['value']
  options: readonly MenuOption[]
  choose: (option: MenuOption) => void
}
export const menuParent = createFamily<
  {
    readonly isScrollable: boolean
    isActive: (item: MenuItem) => boolean
    isOpen: (item: MenuItem) => boolean
    tap: (item: MenuItem) => void
  },
  MenuItem
>('menuParent')

export interface StepPlace {
  status: 'finish' | 'process' | ''
  isFirst: boolean
  isLast: boolean
}
export const stepParent = createFamily<
  {
    readonly look: {
      readonly direction: 'horizontal' | 'vertical'
      readonly textAlign: 'left' | 'right'
      readonly space: number
    }
    placeOf: (step: object) => StepPlace
  },
  object
>('stepParent')

/** What a cell group sets for all rows that have no setting of their own. */
export interface CellSettings {
  readonly border: boolean
  readonly round: boolean
  readonly size: 'xs' | 'sm' | 'md' | 'lg'
  readonly subSize: 'xs' | 'md' | 'lg'
  readonly iconSize: number | string
  readonly weight?: string | null
}
export const cellParent = createFamily<CellSettings, object>('cellParent')

export const swipeParent = createFamily<{ readonly open: ReturnType<typeof useOpenRow> }, object>('swipeParent')

export interface FormRule {
  required?: boolean
  /** Length of a text or a list. */
  min?: number
  max?: number
  pattern?: RegExp
  /** Says whether the value passes. */
  validator?: (rule: FormRule, value: any) => boolean | Promise<boolean>
  /** Shown when the rule fails. */
  message: string
}
export interface FormRow {
  /** The field's name in the form's model and rules. */
  readonly prop: string
  setError: (message: string) => void
}
export const formItemParent = createFamily<
  {
    readonly labelWidth: number | string
    rulesOf: (prop: string) => readonly FormRule[]
    /** Does nothing until the form has been submitted once. */
    validateItem: (row: FormRow) => void
  },
  FormRow
>('formItemParent')

/** Every field calls `validate` after its value has changed: `const item = formItem.join(() => ({}))`. */
export const formItem = createFamily<{ readonly labelId: string; validate: () => void }, object>('formItem')

/** One radio or checkbox of a group. */
export interface Choice {
  readonly label: string | number
  readonly disabled: boolean
  /** What folds away when a group of buttons grows too long. */
  readonly element?: HTMLElement
}
interface ChoiceGroup {
  readonly look: {
    readonly size?: ChoiceSize
    readonly textPosition: 'left' | 'right'
    readonly contentDisabled: boolean
    readonly disabled?: boolean
    /** The choices stand side by side. */
    readonly inline?: boolean
  }
  isChosen: (choice: Choice) => boolean
  isFolded?: (choice: Choice) => boolean
  /** Chooses it or takes the choice back. Answers false when the group refuses. */
  tap: (choice: Choice) => boolean
}
export type ChoiceSize = 'md' | 'lg'
export const radioParent = createFamily<ChoiceGroup, Choice>('radioParent')
export const checkboxParent = createFamily<ChoiceGroup, Choice>('checkboxParent')
