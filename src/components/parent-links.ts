import type { useOpenRow } from './cell/use-open-row'
import { createParentLink } from './parent-link'

export interface TabPane {
  readonly title: string | number
  readonly count: string | number | null
  readonly badge: string | number | null
  readonly sort?: 'none' | 'up' | 'down'
  readonly paneKey: string | number
  readonly disabled: boolean
  readonly element: HTMLElement | null
}
export const tabsParent = createParentLink<
  {
    /** Whether the tabs show all their panes below each other, instead of one at a time. */
    readonly isStacked: boolean
    readonly lazyRender: boolean
    isShown: (pane: TabPane) => boolean
    /** Whether a finger is dragging this pane into view. */
    isDraggedIn: (pane: TabPane) => boolean
  },
  TabPane
>('tabsParent')

export interface MenuOption {
  text: string
  value: string | number | null
  /** Title of the `mMenuItem` once this option is chosen. Default: the option's `text`. */
  alias?: string
}
export interface MenuItem {
  readonly itemKey: string | number
  readonly value?: MenuOption['value']
  options: readonly MenuOption[]
  choose: (option: MenuOption) => void
}
export const menuParent = createParentLink<
  {
    readonly isScrollable: boolean
    isActive: (item: MenuItem) => boolean
    isOpen: (item: MenuItem) => boolean
    toggleItem: (item: MenuItem) => void
  },
  MenuItem
>('menuParent')

export interface StepPosition {
  status: 'finish' | 'process' | ''
  isFirst: boolean
  isLast: boolean
}
export const stepParent = createParentLink<
  {
    readonly look: {
      readonly direction: 'horizontal' | 'vertical'
      readonly textAlign: 'left' | 'right'
      readonly space: number
    }
    positionOf: (step: object) => StepPosition
  },
  object
>('stepParent')

/**
 * Settings of a cell group. They apply to each cell that has no such setting of its own. `border` also applies to each
 * `mFormItem` and `mSwipe`.
 */
export interface CellSettings {
  readonly border: boolean
  readonly round: boolean
  readonly size: 'xs' | 'sm' | 'md' | 'lg'
  readonly subSize: 'xs' | 'md' | 'lg'
  readonly iconSize: number | string
  readonly weight?: string | null
}
export const cellParent = createParentLink<CellSettings, object>('cellParent')

export const swipeParent = createParentLink<{ readonly open: ReturnType<typeof useOpenRow> }, object>('swipeParent')

export interface FormRule {
  required?: boolean
  /** Smallest length that a field's value, a text or a list, may have. */
  min?: number
  /** Largest length that a field's value, a text or a list, may have. */
  max?: number
  pattern?: RegExp
  validator?: (rule: FormRule, value: any) => boolean | Promise<boolean>
  /** Error message that is shown if the value breaks the rule. */
  message: string
}
export interface FormRow {
  /** Name of the field in the form's model and rules. */
  readonly prop: string
  setError: (message: string) => void
}
export const formItemParent = createParentLink<
  {
    readonly labelWidth: number | string
    rulesOf: (prop: string) => readonly FormRule[]
    /**
     * Checks one field again after a change, if errors are shown below the fields. Does nothing before the form is
     * submitted for the first time.
     */
    validateItem: (row: FormRow) => void
  },
  FormRow
>('formItemParent')

/**
 * Connects an input component with the `mFormItem` around it: `const item = formItem.joinParent(() => ({}))`. The
 * component calls `item?.validate()` after each change of its value.
 */
export const formItem = createParentLink<{ readonly labelId: string; validate: () => void }, object>('formItem')

/** A radio button or checkbox in a group. */
export interface Choice {
  readonly label: string | number
  readonly disabled: boolean
  /** Element of the choice. Needed where a long group of buttons folds and hides its last choices. */
  readonly element?: HTMLElement
}
interface ChoiceGroup {
  readonly look: {
    readonly size?: ChoiceSize
    readonly textPosition: 'left' | 'right'
    readonly contentDisabled: boolean
    readonly disabled?: boolean
    /** Whether the choices are placed side by side. */
    readonly inline?: boolean
  }
  isChosen: (choice: Choice) => boolean
  isFolded?: (choice: Choice) => boolean
  /** Selects or deselects the choice. Returns false if the group refuses, since its limit is reached. */
  toggleChoice: (choice: Choice) => boolean
}
export type ChoiceSize = 'md' | 'lg'
export const radioParent = createParentLink<ChoiceGroup, Choice>('radioParent')
export const checkboxParent = createParentLink<ChoiceGroup, Choice>('checkboxParent')
