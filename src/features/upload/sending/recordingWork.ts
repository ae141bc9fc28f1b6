import { RecordingOwnerChangedError } from '../record/failures.ts';
import { currentPeriod } from '../record/period.ts';
import type { SegmentedRecordingManifest } from '../record/pieces.ts';
import { segmentedRecordings } from '../record/piecesDatabase.ts';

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
