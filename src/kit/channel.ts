/**
 * Creates a channel for events between parts of the app that don't import each other. `Events` is the list of the
 * events' names and their payloads.
 */
export function createChannel<Events extends object>() {
  type Handler<Name extends keyof Events> = (payload: Events[Name]) => void
  const handlers = new Map<keyof Events, Set<Handler<never>>>()

  function off<Name extends keyof Events>(name: Name, handler: Handler<Name>) {
    handlers.get(name)?.delete(handler as Handler<never>)
  }
  return {
    on<Name extends keyof Events>(name: Name, handler: Handler<Name>) {
      if (!handlers.has(name)) handlers.set(name, new Set())
      handlers.get(name)!.add(handler as Handler<never>)
      return () => off(name, handler)
    },
    off,
    hasHandlers: (name: keyof Events) => !!handlers.get(name)?.size,
    emit<Name extends keyof Events>(
      name: Name,
      ...[payload]: undefined extends Events[Name] ? [Events[Name]?] : [Events[Name]]
    ) {
      for (const handler of Array.from(handlers.get(name) ?? [])) (handler as Handler<Name>)(payload as Events[Name])
    },
  }
}
