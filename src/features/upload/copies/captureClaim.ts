import { abortableDelay } from '#base/abortable.ts';
import { holdLock } from '#base/locks.ts';
import { recordings } from './copyStore.ts';
import { captureHeartbeatMs, captureLeaseMs } from './limits.ts';
import { captureLock, isRecordingCaptureLockHeld } from './locks.ts';
import { currentPeriod, pageId } from './period.ts';
import type { Copy } from './copy.ts';

export const newLease = () => ({
  captureOwnerId: pageId,
  captureLeaseExpiresAt: Date.now() + captureLeaseMs,
});

const noLease = { captureOwnerId: undefined, captureLeaseExpiresAt: undefined };

/** Whether another page says that it records this, and did so not long ago. */
const isClaimedElsewhere = ({ captureOwnerId, captureLeaseExpiresAt = 0 }: Copy): boolean =>
  captureOwnerId !== undefined && captureOwnerId !== pageId && captureLeaseExpiresAt > Date.now();

/** Whether another page works on the recording. A lock is free as soon as its page is gone; a lease only runs out. */
export const isCapturedElsewhere = async (copy: Copy): Promise<boolean> =>
  navigator.locks ? isRecordingCaptureLockHeld(copy.localId) : isClaimedElsewhere(copy);

/** Settles when that page has let go. */
export async function untilCaptureEnds({
  localId,
  captureLeaseExpiresAt = 0,
}: Copy): Promise<void> {
  if (!navigator.locks) return abortableDelay(Math.max(1000, captureLeaseExpiresAt - Date.now()));
  const release = await holdLock(captureLock(localId));
  release();
}

/** Keeps other pages from taking up a recording that is still being made. */
export class CaptureClaim {
  #heartbeat?: ReturnType<typeof setInterval>;
  #unlock?: () => void;

  constructor(private readonly localId: string) {}

  async take(): Promise<void> {
    currentPeriod().live.set(this.localId, this);
    this.#unlock = await holdLock(captureLock(this.localId));
  }

  /** Renews the lease, which says the same where a browser has no locks. */
  keep(onLost: () => void): void {
    const renew = async () => {
      const renewed = await recordings.change(this.localId, (copy) =>
        isClaimedElsewhere(copy) ? undefined : newLease(),
      );
      if (renewed || !this.#heartbeat) return;
      onLost();
      await this.release();
    };
    // A full disk takes no lease. The lock holds all the same.
    this.#heartbeat = setInterval(() => void renew().catch(() => {}), captureHeartbeatMs);
  }

  async release(): Promise<void> {
    clearInterval(this.#heartbeat);
    this.#heartbeat = undefined;
    currentPeriod().live.delete(this.localId);
    try {
      await recordings.change(this.localId, ({ captureOwnerId }) =>
        captureOwnerId === pageId ? noLease : undefined,
      );
    } catch {
      // The lease runs out by itself.
    } finally {
      this.#unlock?.();
      this.#unlock = undefined;
    }
  }
}
