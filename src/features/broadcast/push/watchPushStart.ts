import { observe, type PushObserver } from './pushClient.ts';

/** Error codes for a camera, microphone or screen that didn't open. The push continues without that source. */
const captureFailures = [1001, 1002, 1003];

/**
 * Watches a push. `ready` resolves when the push has started. `onFailure` is called once if the push ends after that.
 */
export function watchPushStart(
  observer: PushObserver,
  onFailure: (failure: Error) => void,
  patience = 15_000,
) {
  let hasStarted = false;
  let isSettled = false;
  let resolve: () => void;
  let reject: (failure: Error) => void;
  const ready = new Promise<void>((onStart, onEnd) => {
    resolve = onStart;
    reject = onEnd;
  });
  // Avoid an unhandled rejection if the caller no longer waits for `ready`.
  ready.catch(() => {});

  function fail(message: string): void {
    if (isSettled) return;
    isSettled = true;
    clearTimeout(timer);
    const failure = new Error(message);
    if (hasStarted) onFailure(failure);
    else reject(failure);
  }
  const timer = setTimeout(() => fail('Volcengine push did not start before timeout'), patience);

  const release = observe(observer, {
    onError(code, message) {
      if (hasStarted && captureFailures.includes(code)) return;
      fail(`Volcengine push failed (${code}): ${message}`);
    },
    onPushStarted() {
      if (hasStarted || isSettled) return;
      hasStarted = true;
      clearTimeout(timer);
      resolve();
    },
    onPushStopped: () => fail('Volcengine push stopped unexpectedly'),
  });

  return {
    ready,
    dispose(): void {
      if (!hasStarted) fail('Volcengine push was cancelled');
      isSettled = true;
      clearTimeout(timer);
      release();
    },
  };
}
