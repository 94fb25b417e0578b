/** The app-wide event bus. A payload reaches its listeners unchanged. */
type Listener = (payload?: never) => void

const listeners = new Map<string, Set<Listener>>()

export function on<T = undefined>(event: string, listener: (payload: T) => void) {
  if (!listeners.has(event)) listeners.set(event, new Set())
  listeners.get(event)!.add(listener as Listener)
}

/** Without a listener, all listeners of the event go. */
export function off<T = undefined>(event: string, listener?: (payload: T) => void) {
  if (listener) listeners.get(event)?.delete(listener as Listener)
  else listeners.delete(event)
}

export function emit(event: string, payload?: unknown) {
  for (const listener of [...(listeners.get(event) ?? [])]) {
    try {
      listener(payload as never)
    } catch (error) {
      console.error(`[events] a listener of ${event} failed:`, error)
    }
  }
}
