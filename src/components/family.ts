import {
  getCurrentInstance,
  inject,
  onBeforeUnmount,
  onMounted,
  provide,
  shallowReactive,
  type InjectionKey,
} from 'vue'

interface Context<Parent, Child> {
  parent: Parent
  add(child: Child, place: Node | null): void
  remove(child: Child): void
  nextNumber(): number
}

/**
 * How a parent and its children find each other (tabs and panes, a form and its items, a group and its choices).
 *
 *   const tabsFamily = createFamily<TabsParent, TabsPane>('tabsParent')
 *   // in mTabs:   const panes = tabsFamily.lead({ activeKey, … })
 *   // in mTab:    const tabs = tabsFamily.join((number) => ({ paneKey: paneKey ?? number, … }))
 *
 * The parent's list follows the order on screen, also when a child appears later between others.
 */
export function createFamily<Parent extends object, Child extends object>(name: string) {
  const key: InjectionKey<Context<Parent, Child>> = Symbol(name)

  function lead(parent: Parent): readonly Child[] {
    const children = shallowReactive<Child[]>([])
    const places = new WeakMap<Child, Node>()
    let count = 0
    provide(key, {
      parent,
      add(child, place) {
        if (place) places.set(child, place)
        // From the end: nearly every child comes last, and there may be hundreds.
        const before = children.findLastIndex((other) => !isBefore(place, places.get(other)))
        children.splice(before + 1, 0, child)
      },
      remove(child) {
        const at = children.indexOf(child)
        if (at >= 0) children.splice(at, 1)
        if (!children.length) count = 0 // an emptied list that is filled again counts from the start
      },
      // Only grows: a child that goes and another that comes never share a number.
      nextNumber: () => count++,
    })
    return children
  }

  /** Answers with what the parent offers; nothing for a child that stands alone. */
  function join(makeChild: (number: number) => Child): Parent | undefined {
    const context = inject(key, undefined)
    if (!context) return
    const instance = getCurrentInstance()
    const child = makeChild(context.nextNumber())
    onMounted(() => context.add(child, instance?.subTree.el as Node | null))
    onBeforeUnmount(() => context.remove(child))
    return context.parent
  }

  return { lead, join }
}

const isBefore = (place: Node | null, other?: Node) =>
  !!place && !!other && !!(place.compareDocumentPosition(other) & Node.DOCUMENT_POSITION_FOLLOWING)
