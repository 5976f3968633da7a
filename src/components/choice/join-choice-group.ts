import type { Choice, checkboxParent, radioParent } from '../parent-links'

interface OwnChoice extends Omit<Choice, 'label'> {
  label: Choice['label'] | null
}

/**
 * Adds a radio button or checkbox to the group around it. A choice without a label gets its number in the group as its
 * label, starting with 0.
 */
export function joinChoiceGroup(family: typeof radioParent | typeof checkboxParent, settings: () => OwnChoice) {
  let index = 0
  const choice: Choice = {
    get label() {
      return settings().label ?? index
    },
    get disabled() {
      return settings().disabled
    },
    get element() {
      return settings().element
    },
  }
  const group = family.joinParent((number) => {
    index = number
    return choice
  })
  return { choice, group }
}
