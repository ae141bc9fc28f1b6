import { addHostListener, type Emitter } from '../listeners.ts';

const logFailure = (operation: string) => (failure: unknown) =>
  console.error(`[desktop] ${operation} failed`, failure);

/** Calls the shell. Errors are only logged, because the client works without the shell's answer. */
export async function tellDesktop(operation: string, call: () => unknown): Promise<void> {
  try {
    await call();
  } catch (failure) {
    logFailure(operation)(failure);
  }
}

/** Listens to an event of a plugin. Returns a function that removes the listener. */
export function subscribeHostListener<Events, Name extends keyof Events>(
  plugin: Emitter<Events>,
  event: Name,
  callback: (detail: Events[Name]) => void,
): () => void {
  const { added, remove } = addHostListener(plugin, event, callback);
  added.catch(logFailure('addListener'));
  return remove;
}
