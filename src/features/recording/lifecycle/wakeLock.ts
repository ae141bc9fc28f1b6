let isWanted = false;
let isRequested = false;
let held: WakeLockSentinel | undefined;

/** Browsers refuse the lock to a hidden page, and take it away when the page is hidden. */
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
    // The screen may go dark; the recording goes on.
  } finally {
    isRequested = false;
  }
}

/** Keeps the screen of the device on, or lets it go dark again. */
export function keepScreenAwake(wanted: boolean): void {
  isWanted = wanted;
  if (wanted) return void acquire();
  const lock = held;
  held = undefined;
  lock?.release().catch(() => undefined);
}

document.addEventListener('visibilitychange', acquire);
