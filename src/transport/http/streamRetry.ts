export const maxStreamRetries = 5;

/** Abnormal closure, service restart, try again later. */
export const isRetryableCloseCode = (code: number): boolean => [1006, 1012, 1013].includes(code);

/** A random wait below 1, 2, 4, 8 … seconds, at most 30, so that many clients do not come back at once. */
export const streamRetryDelay = (attempt: number): number =>
  Math.random() * Math.min(30_000, 1000 * 2 ** attempt);

/** What work fails with that a signal stopped: the caller's own reason, else an "AbortError". */
export function abortError(signal?: AbortSignal): Error {
  const reason: unknown = signal?.reason;
  const isOwnReason = reason instanceof Error && reason.name !== 'AbortError';
  return isOwnReason ? reason : new DOMException('Operation aborted', 'AbortError');
}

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
