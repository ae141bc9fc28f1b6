import { holdLock } from '#base/locks.ts';
import { captureHeartbeatMs, captureLeaseMs } from './limits.ts';
import { captureLock } from './locks.ts';
import { pageId } from './period.ts';
import type { SegmentedRecordingManifest } from './records.ts';
import { segmentedRecordings } from './segmentedDatabase.ts';

export const newLease = () => ({
  captureOwnerId: pageId,
  captureLeaseExpiresAt: Date.now() + captureLeaseMs,
});

const noLease = { captureOwnerId: undefined, captureLeaseExpiresAt: undefined };

/** Whether another page says that it records this, and did so not long ago. */
export const isClaimedElsewhere = ({
  captureOwnerId,
  captureLeaseExpiresAt = 0,
}: SegmentedRecordingManifest): boolean =>
  captureOwnerId !== undefined && captureOwnerId !== pageId && captureLeaseExpiresAt > Date.now();

/** Keeps other pages from taking up a recording that is still being made. */
export class CaptureClaim {
  #heartbeat?: ReturnType<typeof setInterval>;
  #unlock?: () => void;

  constructor(private readonly localId: string) {}

  async take(): Promise<void> {
    this.#unlock = await holdLock(captureLock(this.localId));
  }

  /** Renews the lease, which says the same where a browser has no locks. */
  keep(onLost: () => void): void {
    const renew = async () => {
      const renewed = await segmentedRecordings.updateManifest(this.localId, (manifest) =>
        isClaimedElsewhere(manifest) ? undefined : newLease(),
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
    try {
      await segmentedRecordings.updateManifest(this.localId, ({ captureOwnerId }) =>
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
