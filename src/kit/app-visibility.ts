/**
 * Called with `true` when the app comes to the foreground, and with `false` when it goes to the background. The web
 * views of phones report both by `visibilitychange`, as browsers do.
 */
type Handler = (isShown: boolean) => void
const handlers = new Set<Handler>()

document.addEventListener('visibilitychange', () => {
  for (const handler of handlers) handler(document.visibilityState === 'visible')
})

export function onAppVisibility(handler: Handler): () => void {
  handlers.add(handler)
  return () => handlers.delete(handler)
}
