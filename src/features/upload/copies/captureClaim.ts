import { abortableDelay } from '#base/abortable.ts';
import { holdLock } from '#base/locks.ts';
import { randomUuid } from '#base/random.ts';
import type { Copy } from './copy.ts';
import { recordings } from './copyStore.ts';
import { captureHeartbeatMs, captureLeaseMs } from './limits.ts';
import { captureLock, isRecordingCaptureLockHeld } from './locks.ts';
import { periodState } from './period.ts';

/** Identifies this page in the lease of a recording. */
const pageId = randomUuid();

export const newLease = () => ({
  captureOwnerId: pageId,
  captureLeaseExpiresAt: Date.now() + captureLeaseMs,
});

const noLease = { captureOwnerId: undefined, captureLeaseExpiresAt: undefined };

/** Whether another page has a lease on the recording that hasn't expired. */
const isClaimedElsewhere = ({ captureOwnerId, captureLeaseExpiresAt = 0 }: Copy): boolean =>
  captureOwnerId !== undefined && captureOwnerId !== pageId && captureLeaseExpiresAt > Date.now();

/** Whether another page is working on the recording. Uses the lease only if the browser has no locks. */
export const isCapturedElsewhere = async (copy: Copy): Promise<boolean> =>
  navigator.locks ? isRecordingCaptureLockHeld(copy.localId) : isClaimedElsewhere(copy);

/** Waits until the other page has released the recording. */
export async function untilCaptureEnds({
  localId,
  captureLeaseExpiresAt = 0,
}: Copy): Promise<void> {
  if (!navigator.locks) return abortableDelay(Math.max(1000, captureLeaseExpiresAt - Date.now()));
  const release = await holdLock(captureLock(localId));
  release();
}

/** Claims of this page, keyed by recording id. */
const claims = periodState(() => new Map<string, CaptureClaim>());

/** Whether this page is making the recording, and hasn't finished with it. */
export const isCapturedHere = (localId: string): boolean => claims().has(localId);

/** Lets other pages upload the recording. Does nothing if this page has no claim. */
export const releaseClaim = async (localId: string): Promise<void> =>
  claims().get(localId)?.release();

/** Claims a recording for this page, so that other pages don't upload it as the recording of a closed page. */
export class CaptureClaim {
  #heartbeat?: ReturnType<typeof setInterval>;
  #unlock?: () => void;

  constructor(private readonly localId: string) {}

  async take(): Promise<void> {
    claims().set(this.localId, this);
    this.#unlock = await holdLock(captureLock(this.localId));
  }

  /** Renews the lease regularly, for browsers without locks. Calls `onLost` if another page has taken the lease. */
  keepLease(onLost: () => void): void {
    const renew = async () => {
      const renewed = await recordings.change(this.localId, (copy) =>
        isClaimedElsewhere(copy) ? undefined : newLease(),
      );
      if (renewed || !this.#heartbeat) return;
      onLost();
      await this.release();
    };
    // On a full disk, the renewal fails. That is harmless, because the page still holds the lock.
    this.#heartbeat = setInterval(() => void renew().catch(() => {}), captureHeartbeatMs);
  }

  async release(): Promise<void> {
    clearInterval(this.#heartbeat);
    this.#heartbeat = undefined;
    claims().delete(this.localId);
    try {
      await recordings.change(this.localId, ({ captureOwnerId }) =>
        captureOwnerId === pageId ? noLease : undefined,
      );
    } catch {
      // If the lease can't be removed, it expires by itself.
    } finally {
      this.#unlock?.();
      this.#unlock = undefined;
    }
  }
}
