/**
 * Describes a picker's columns, where each entry pairs the label shown with the value behind it.
 */
export type PickerValue = string | number

export interface PickerOption {
  label: string | number
  value: PickerValue
}

export interface PickerColumn {
  values: readonly PickerOption[]
}
