import { isVNode, type ComponentInternalInstance, type VNode } from 'vue'

/**
 * Vue keeps rendering pages that nobody sees. Pausing every component of a hidden page makes it cost nothing;
 * what changed meanwhile is drawn once, when the page returns. `scope`, `subTree` and `dynamicChildren` are Vue's internals:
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
    return eachComponent(node.component.subTree, visit)
  }
  // What a template marks as changing holds all its components, and is far less than all its elements. Lists mark nothing.
  const { dynamicChildren } = node as { dynamicChildren?: VNode[] }
  const children = dynamicChildren?.length ? dynamicChildren : node.children
  if (Array.isArray(children)) for (const child of children) if (isVNode(child)) eachComponent(child, visit)
}
