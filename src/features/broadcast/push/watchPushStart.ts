import { observe, type PushObserver } from './pushClient.ts';

/** Camera, microphone or screen did not open: whoever turned it on is told, and the push goes on. */
const captureFailures = [1001, 1002, 1003];

/** Follows a push: `ready` says when it has started, and `onFailure` is told once if it ends afterwards. */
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
  // Whoever disposes of a watch may not wait for it any more.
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
