import { growingDelay } from '#base/growingDelay.ts';
import { RecordingOwnerChangedError } from './failures.ts';
import { currentPeriod } from './period.ts';
import type { SegmentedRecordingManifest } from './records.ts';
import { segmentedRecordings } from './segmentedDatabase.ts';

type Changes = Partial<SegmentedRecordingManifest>;

/**
 * Work on one recording. It ends with a `RecordingOwnerChangedError`, at the next thing that it has waited for, once its
 * user has signed out or the recording is being thrown away.
 */
export class RecordingWork {
  readonly #period = currentPeriod();
  /** Stops what is on its way to the service when the user signs out. */
  readonly signal = this.#period.end.signal;

  constructor(readonly localId: string) {}

  isFor = (ownerId: number): boolean => this.isCurrent() && this.#period.ownerId === ownerId;

  isCurrent = (): boolean =>
    this.#period === currentPeriod() && !this.#period.discarding.has(this.localId);

  check(): void {
    if (!this.isCurrent()) throw new RecordingOwnerChangedError('Recording owner session changed');
  }

  async after<Result>(step: Promise<Result>): Promise<Result> {
    const result = await step;
    this.check();
    return result;
  }

  /** Writes what the work has achieved, and gives the manifest as it is by then. */
  async update(
    changes: Changes | ((manifest: SegmentedRecordingManifest) => Changes),
  ): Promise<SegmentedRecordingManifest> {
    this.check();
    const written = await segmentedRecordings.updateManifest(this.localId, (manifest) => {
      if (!this.isFor(manifest.ownerId)) return undefined;
      return typeof changes === 'function' ? changes(manifest) : changes;
    });
    this.check();
    if (!written) throw new RecordingOwnerChangedError('Recording manifest disappeared');
    return written;
  }
}

const longestDelay = 300_000;
export const firstRetryDelay = 2000;
export const largestRetryRound = 8;

/** How long to wait after that many failures in a row. */
export const segmentedRetryDelay = (round: number): number =>
  growingDelay(Math.max(1, round) - 1, firstRetryDelay, longestDelay);

/** What to note after another failure. */
export function nextRetry({ retryRound }: { retryRound: number }, failure: unknown) {
  const round = Math.min(largestRetryRound, retryRound + 1);
  return {
    retryRound: round,
    nextRetryAt: Date.now() + segmentedRetryDelay(round),
    error: messageOf(failure),
  };
}

export const noRetry = { retryRound: 0, nextRetryAt: undefined, error: undefined };

export const messageOf = (failure: unknown): string =>
  failure instanceof Error ? failure.message : String(failure);
