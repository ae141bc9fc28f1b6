import { addHostListener, type Emitter } from '../listeners.ts';

const logFailure = (operation: string) => (failure: unknown) =>
  console.error(`[desktop] ${operation} failed`, failure);

/** Tells the shell something. The client never depends on it: a failure is logged, and the client carries on. */
export async function tellDesktop(operation: string, call: () => unknown): Promise<void> {
  try {
    await call();
  } catch (failure) {
    logFailure(operation)(failure);
  }
}

/** Listens to a plugin and returns the unsubscribe. */
export function subscribeHostListener<Events, Name extends keyof Events>(
  plugin: Emitter<Events>,
  event: Name,
  callback: (detail: Events[Name]) => void,
): () => void {
  const { added, remove } = addHostListener(plugin, event, callback);
  added.catch(logFailure('addListener'));
  return remove;
}
