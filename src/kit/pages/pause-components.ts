import { isVNode, type ComponentInternalInstance, type VNode } from 'vue'

/**
 * Pauses all components within a page, since Vue would otherwise keep rendering pages that nobody sees. Changes during
 * the pause are rendered once, when `resumeComponents` ends it. The page's own component isn't paused. `scope`,
 * `subTree` and `dynamicChildren` are internals of Vue, which a minor release may change. So `package.json` accepts
 * only patches of Vue 3.5.
 */
export function pauseComponents(root: ComponentInternalInstance): void {
  forEachComponent(root.subTree, (instance) => scopeOf(instance).pause())
}

export function resumeComponents(root: ComponentInternalInstance): void {
  forEachComponent(root.subTree, (instance) => scopeOf(instance).resume())
}

const scopeOf = (instance: ComponentInternalInstance) =>
  (instance as unknown as { scope: { pause(): void; resume(): void } }).scope

function forEachComponent(node: VNode | null, visit: (instance: ComponentInternalInstance) => void): void {
  if (!node) return
  if (node.component) {
    visit(node.component)
    return forEachComponent(node.component.subTree, visit)
  }
  // `dynamicChildren` contains only the nodes that can change. All components are among them, so there is no need to
  // visit the many other nodes. Lists have no `dynamicChildren`.
  const { dynamicChildren } = node as { dynamicChildren?: VNode[] }
  const children = dynamicChildren?.length ? dynamicChildren : node.children
  if (Array.isArray(children)) for (const child of children) if (isVNode(child)) forEachComponent(child, visit)
}
