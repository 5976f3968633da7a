import { getCurrentInstance, nextTick, onMounted, ref, type ComponentPublicInstance } from 'vue'

/** Place and size of an element in px, measured from the window's top left corner. */
interface ElementRect {
  id: string
  dataset: DOMStringMap
  top: number
  bottom: number
  left: number
  right: number
  width: number
  height: number
  scrollTop: number
  scrollLeft: number
}

/** Returns the current component, so that it can be passed to `queryRect` later. */
export const useCurrentProxy = (): ComponentPublicInstance =>
  getCurrentInstance()?.proxy ?? ({} as ComponentPublicInstance)

function measure(element: Element): ElementRect {
  const { top, bottom, left, right, width, height } = element.getBoundingClientRect()
  const { id, dataset, scrollTop, scrollLeft } = element as HTMLElement
  return { id, dataset, top, bottom, left, right, width, height, scrollTop, scrollLeft }
}

/** Returns the root elements of a component. If there are several, they lie between two text nodes that Vue adds. */
function rootElementsOf(component: ComponentPublicInstance): Element[] {
  let tree = component.$?.subTree
  while (tree?.component) tree = tree.component.subTree
  const roots: Element[] = []
  for (let node = tree?.el as Node | null; node; node = node.nextSibling) {
    if (node instanceof Element) roots.push(node)
    if (node === (tree.anchor ?? tree.el)) break
  }
  return roots
}

/**
 * Measures the first element of the component that matches the selector, or every match if `all` is true. Waits until
 * Vue has updated the page. `component` can be left out only within a component's setup.
 */
export function queryRect(selector: string, component?: ComponentPublicInstance): Promise<ElementRect | null>
export function queryRect(selector: string, component: ComponentPublicInstance, all: true): Promise<ElementRect[]>
export async function queryRect(selector: string, component = useCurrentProxy(), all = false) {
  await nextTick()
  const elements = rootElementsOf(component).flatMap((root) => [
    ...(root.matches(selector) ? [root] : []),
    ...root.querySelectorAll(selector),
  ])
  if (all) return elements.map(measure)
  return elements.length ? measure(elements[0]) : null
}

/** Returns the place and size that an element of this component has when it is mounted. Until then all values are 0. */
export function useClientRect(selector: string) {
  const rect = ref<ElementRect>({
    id: '',
    dataset: {},
    top: 0,
    bottom: 0,
    left: 0,
    right: 0,
    width: 0,
    height: 0,
    scrollTop: 0,
    scrollLeft: 0,
  })
  const component = useCurrentProxy()
  onMounted(async () => {
    rect.value = (await queryRect(selector, component)) ?? rect.value
  })
  return rect
}
