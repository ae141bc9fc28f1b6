/** What work fails with that a signal stopped: the caller's own reason, else an "AbortError". */
export function abortError(signal?: AbortSignal): Error {
  const reason: unknown = signal?.reason;
  const isOwnReason = reason instanceof Error && reason.name !== 'AbortError';
  return isOwnReason ? reason : new DOMException('Operation aborted', 'AbortError');
}

/** Waits, unless the signal stops it. */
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
