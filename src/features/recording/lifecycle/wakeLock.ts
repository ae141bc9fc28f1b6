let isWanted = false;
let isRequested = false;
let screenLock: WakeLockSentinel | undefined;

/**
 * Requests a lock that keeps the screen on. Browsers refuse the lock to a hidden page, and release it when the page is
 * hidden.
 */
async function acquire(): Promise<void> {
  if (!isWanted || isRequested || screenLock || document.hidden || !navigator.wakeLock) return;
  isRequested = true;
  try {
    const lock = await navigator.wakeLock.request('screen');
    lock.addEventListener('release', () => {
      if (screenLock !== lock) return;
      screenLock = undefined;
      void acquire();
    });
    if (isWanted) screenLock = lock;
    else await lock.release();
  } catch {
    // Without the lock, the screen may turn off, but the recording continues.
  } finally {
    isRequested = false;
  }
}

/** Keeps the screen on, or lets the device turn it off again. */
export function keepScreenAwake(isNeeded: boolean): void {
  isWanted = isNeeded;
  if (isNeeded) return void acquire();
  const lock = screenLock;
  screenLock = undefined;
  lock?.release().catch(() => undefined);
}

document.addEventListener('visibilitychange', acquire);
