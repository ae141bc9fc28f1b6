/** Returns the error with which aborted work fails: the caller's own reason, or else an "AbortError". */
export function abortError(signal?: AbortSignal): Error {
  const reason: unknown = signal?.reason;
  const isOwnReason = reason instanceof Error && reason.name !== 'AbortError';
  return isOwnReason ? reason : new DOMException('Operation aborted', 'AbortError');
}

/** Waits for the given time. Rejects when the signal is aborted. */
export function abortableDelay(milliseconds: number, signal?: AbortSignal): Promise<void> {
  return new Promise((resolve, reject) => {
    if (signal?.aborted) return reject(abortError(signal));
    const stop = () => {
      clearTimeout(timer);
      reject(abortError(signal));
    };
    const timer = setTimeout(() => {
      signal?.removeEventListener('abort', stop);
      resolve();
    }, milliseconds);
    signal?.addEventListener('abort', stop, { once: true });
  });
}

/**
 * Runs work that can be stopped by the caller's signal or by a second cause. `watch` receives a function that stops the
 * work, and returns a function that ends the watching.
 */
export async function abortable<Result>(
  signal: AbortSignal | undefined,
  watch: (stop: (reason: Error) => void) => () => void,
  work: (signal: AbortSignal) => Promise<Result>,
): Promise<Result> {
  signal?.throwIfAborted();
  const control = new AbortController();
  const abort = () => control.abort(signal?.reason);
  signal?.addEventListener('abort', abort, { once: true });
  const unwatch = watch((reason) => control.abort(reason));
  try {
    return await work(control.signal);
  } finally {
    unwatch();
    signal?.removeEventListener('abort', abort);
  }
}

/** Waits for work that other callers need, too: an abort ends only the waiting, not the work. */
export const waitUnlessAborted = <Result>(
  work: Promise<Result>,
  signal?: AbortSignal,
): Promise<Result> =>
  new Promise((resolve, reject) => {
    const stop = () => reject(abortError(signal));
    if (signal?.aborted) stop();
    signal?.addEventListener('abort', stop, { once: true });
    const end = () => signal?.removeEventListener('abort', stop);
    work.then(resolve, reject).then(end, end);
  });
