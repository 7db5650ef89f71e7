interface Emitter<Event, Listener> {
  on(event: Event, listener: Listener): unknown;
  off(event: Event, listener: Listener): unknown;
}

/** Adds the listener, and returns a function that removes it. The parameters of the listener need their types. */
export function listen<Event extends string, Listener>(
  emitter: Emitter<NoInfer<Event>, NoInfer<Listener>>,
  event: Event,
  listener: Listener,
): () => void {
  emitter.on(event, listener);
  return () => void emitter.off(event, listener);
}
