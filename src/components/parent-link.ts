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
  add(child: Child, element: Node | null): void
  remove(child: Child): void
  nextNumber(): number
}

/**
 * Creates a pair of functions by which a parent component and its children find each other, such as tabs and their
 * panes, or a form and its items.
 *
 *   const tabsParent = createParentLink<Tabs, TabPane>('tabsParent')
 *   // in mTabs, which gets the list of its panes:
 *   const panes = tabsParent.collectChildren({ isShown, … })
 *   // in mTabpane, which gets the object that mTabs has handed to `collectChildren`:
 *   const tabs = tabsParent.joinParent((number) => ({ paneKey: paneKey ?? number, … }))
 *
 * The parent's list of children follows the order on screen, even if a child is later added between others.
 */
export function createParentLink<Parent extends object, Child extends object>(name: string) {
  const key: InjectionKey<Context<Parent, Child>> = Symbol(name)

  function collectChildren(parent: Parent): readonly Child[] {
    const children = shallowReactive<Child[]>([])
    const elements = new WeakMap<Child, Node>()
    let count = 0
    provide(key, {
      parent,
      add(child, element) {
        if (element) elements.set(child, element)
        // Searches from the end, since nearly every child is added last and there may be hundreds.
        const before = children.findLastIndex((other) => !isBefore(element, elements.get(other)))
        children.splice(before + 1, 0, child)
      },
      remove(child) {
        const index = children.indexOf(child)
        if (index >= 0) children.splice(index, 1)
        if (!children.length) count = 0 // once all children are removed, new ones are numbered from 0 again
      },
      // Returns the number for a new child. Numbers aren't reused while the parent has children. Otherwise a new child
      // could get the number of a removed one.
      nextNumber: () => count++,
    })
    return children
  }

  /** Registers a child and returns its parent's object. Returns `undefined` if the component has no such parent. */
  function joinParent(makeChild: (number: number) => Child): Parent | undefined {
    const context = inject(key, undefined)
    if (!context) return
    const instance = getCurrentInstance()
    const child = makeChild(context.nextNumber())
    onMounted(() => context.add(child, instance?.subTree.el as Node | null))
    onBeforeUnmount(() => context.remove(child))
    return context.parent
  }

  return { collectChildren, joinParent }
}

const isBefore = (element: Node | null, other?: Node) =>
  !!element && !!other && !!(element.compareDocumentPosition(other) & Node.DOCUMENT_POSITION_FOLLOWING)
