import { abortError } from '#base/abortable.ts';

/** Waits for work that others need too: the signal ends only the waiting. */
export const untilStopped = <Result>(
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
