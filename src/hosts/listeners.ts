/** What a plugin answers, sooner or later, when a listener is added to it. */
export interface ListenerHandle {
  remove(): unknown;
}

/** A plugin that tells of events: what it tells, by the name of the event. */
export interface Emitter<Events> {
  addListener<Name extends keyof Events>(
    event: Name,
    listener: (detail: Events[Name]) => void,
  ): Promise<ListenerHandle>;
  /** Never there: it lets the compiler know the events of a plugin. */
  readonly events?: Events;
}

/** Adds a listener that can be removed at once, also while the host is still adding it. */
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
