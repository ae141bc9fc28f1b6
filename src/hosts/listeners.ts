/** The handle that a plugin returns for an added listener. */
export interface ListenerHandle {
  remove(): unknown;
}

/** A plugin that fires events. `Events` holds the type of each event's details. */
export interface Emitter<Events> {
  addListener<Name extends keyof Events>(
    event: Name,
    listener: (detail: Events[Name]) => void,
  ): Promise<ListenerHandle>;
  /** Never set. Lets the compiler infer `Events` from the type of a plugin. */
  readonly events?: Events;
}

/** Adds a listener. `remove` works at once, even while the host is still adding the listener. */
export function addHostListener<Events, Name extends keyof Events>(
  plugin: Emitter<Events>,
  event: Name,
  callback: (detail: Events[Name]) => void,
): { added: Promise<ListenerHandle>; remove(): void } {
  let active = true;
  const listener = (detail: Events[Name]) => {
    if (active) callback(detail);
  };
  const added = (async () => plugin.addListener(event, listener))();
  const remove = () => {
    if (!active) return;
    active = false;
    added.then((handle) => handle.remove()).catch(() => undefined);
  };
  return { added, remove };
}
