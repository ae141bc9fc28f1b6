/*
 * Lets callers wait for a network, a visible page or both. A wait checks its condition at once and
 * again on each `online` or `visibilitychange` event, and rejects if the caller's signal aborts.
 */
import { abortError } from './abortable.ts';

const changes: [EventTarget | undefined, string][] = [
  [globalThis.window, 'online'],
  [globalThis.document, 'visibilitychange'],
];

async function untilTrue(isTrue: () => boolean, signal?: AbortSignal): Promise<void> {
  const waiting = new AbortController();
  await new Promise<void>((resolve) => {
    const look = () => (signal?.aborted || isTrue()) && resolve();
    // The controller itself serves as the options, because `addEventListener` reads its `signal`
    // property. Aborting it later removes these listeners together.
    for (const [target, change] of changes) target?.addEventListener(change, look, waiting);
    signal?.addEventListener('abort', look, waiting);
    look();
  });
  waiting.abort();
  if (signal?.aborted) throw abortError(signal);
}

/** Waits until there is a network. */
export const untilOnline = (signal?: AbortSignal): Promise<void> =>
  untilTrue(() => globalThis.navigator?.onLine !== false, signal);

export const untilVisible = (signal?: AbortSignal): Promise<void> =>
  untilTrue(() => !document.hidden, signal);

/** Waits until the page is visible and there is a network. */
export const untilSeen = (signal?: AbortSignal): Promise<void> =>
  untilTrue(() => !document.hidden && navigator.onLine, signal);
