let isWanted = false;
let isRequested = false;
let held: WakeLockSentinel | undefined;

/**
 * Requests a lock that keeps the screen on. Browsers refuse the lock to a hidden page, and release it when the page is
 * hidden.
 */
async function acquire(): Promise<void> {
  if (!isWanted || isRequested || held || document.hidden || !navigator.wakeLock) return;
  isRequested = true;
  try {
    const lock = await navigator.wakeLock.request('screen');
    lock.addEventListener('release', () => {
      if (held !== lock) return;
      held = undefined;
      void acquire();
    });
    if (isWanted) held = lock;
    else await lock.release();
  } catch {
    // Without the lock, the screen may turn off, but the recording continues.
  } finally {
    isRequested = false;
  }
}

/** Keeps the screen on, or lets the device turn it off again. */
export function keepScreenAwake(wanted: boolean): void {
  isWanted = wanted;
  if (wanted) return void acquire();
  const lock = held;
  held = undefined;
  lock?.release().catch(() => undefined);
}

document.addEventListener('visibilitychange', acquire);
