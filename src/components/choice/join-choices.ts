import type { Choice, checkboxParent, radioParent } from '../families'

interface OwnChoice extends Omit<Choice, 'label'> {
  label: Choice['label'] | null
}

/** Without a label of its own, a choice goes by its number in the group. */
export function joinChoices(family: typeof radioParent | typeof checkboxParent, own: () => OwnChoice) {
  let place = 0
  const choice: Choice = {
    get label() {
      return own().label ?? place
    },
    get disabled() {
      return own().disabled
    },
    get element() {
      return own().element
    },
  }
  const group = family.join((number) => {
    place = number
    return choice
  })
  return { choice, group }
}
