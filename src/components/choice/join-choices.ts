import type { Choice, checkboxParent, radioParent } from '../families'

interface OwnChoice extends Omit<Choice, 'label'> {
  label: Choice['label'] | null
}

/**
 * Adds a radio button or checkbox to the group around it. A choice without a label gets its number in the group as
 * label, starting with 0.
 */
export function joinChoices(family: typeof radioParent | typeof checkboxParent, own: () => OwnChoice) {
  let index = 0
  const choice: Choice = {
    get label() {
      return own().label ?? index
    },
    get disabled() {
      return own().disabled
    },
    get element() {
      return own().element
    },
  }
  const group = family.join((number) => {
    index = number
    return choice
  })
  return { choice, group }
}
