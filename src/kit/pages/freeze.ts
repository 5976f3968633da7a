import { isVNode, type ComponentInternalInstance, type VNode } from 'vue'

/**
 * Vue keeps rendering pages that nobody sees. Pausing every component of a hidden page makes it cost nothing;
 * what changed meanwhile is drawn once, when the page returns. `scope` and `subTree` are Vue's internals:
 * nothing outside this file may rely on them.
 */
export function freeze(root: ComponentInternalInstance): void {
  eachComponent(root.subTree, (instance) => scopeOf(instance).pause())
}

export function thaw(root: ComponentInternalInstance): void {
  eachComponent(root.subTree, (instance) => scopeOf(instance).resume())
}

const scopeOf = (instance: ComponentInternalInstance) =>
  (instance as unknown as { scope: { pause(): void; resume(): void } }).scope

function eachComponent(node: VNode | null, visit: (instance: ComponentInternalInstance) => void): void {
  if (!node) return
  if (node.component) {
    visit(node.component)
    eachComponent(node.component.subTree, visit)
  } else if (Array.isArray(node.children)) {
    for (const child of node.children) if (isVNode(child)) eachComponent(child, visit)
  }
}
