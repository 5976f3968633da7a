/** The app comes to the foreground and goes to the background. In a phone's web view the document tells it as well. */
type Handler = (isShown: boolean) => void
const handlers = new Set<Handler>()

document.addEventListener('visibilitychange', () => {
  for (const handler of handlers) handler(document.visibilityState === 'visible')
})

export function onAppVisibility(handler: Handler): () => void {
  handlers.add(handler)
  return () => handlers.delete(handler)
}
