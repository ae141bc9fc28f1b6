import type { Copy } from '../copies/copy.ts';
import { recordings } from '../copies/copyStore.ts';
import { RecordingOwnerChangedError } from '../copies/failures.ts';
import { currentPeriod } from '../copies/period.ts';

type Changes = Partial<Copy>;

/**
 * Work on one recording. After the user has signed out or deleted the recording, the next call of `check`, `after` or
 * `update` throws a `RecordingOwnerChangedError`.
 */
export class RecordingWork {
  readonly #period = currentPeriod();
  /** Aborts pending requests when the user signs out. */
  readonly signal = this.#period.end.signal;

  /** Whether the service has responded about the current upload. Undefined if there is no upload. */
  hasServiceResponded?: boolean;

  constructor(readonly localId: string) {}

  isFor = (ownerId: number): boolean => this.isCurrent() && this.#period.ownerId === ownerId;

  isCurrent = (): boolean =>
    this.#period === currentPeriod() && !this.#period.discarding.has(this.localId);

  check(): void {
    if (!this.isCurrent()) throw new RecordingOwnerChangedError('Recording owner session changed');
  }

  /** Throws if any window has uploaded or deleted the recording. */
  async checkStored(): Promise<void> {
    const copy = await this.after(recordings.get(this.localId));
    if (!copy || copy.discardPending) throw new RecordingOwnerChangedError('The recording is gone');
  }

  async after<Result>(step: Promise<Result>): Promise<Result> {
    const result = await step;
    this.check();
    return result;
  }

  /** Stores the changes, and returns the latest state of the copy. */
  async update(changes: Changes | ((copy: Copy) => Changes)): Promise<Copy> {
    this.check();
    const written = await recordings.change(this.localId, (copy) => {
      // Another window may have deleted the recording.
      if (!this.isFor(copy.ownerId) || copy.discardPending) return undefined;
      return typeof changes === 'function' ? changes(copy) : changes;
    });
    this.check();
    if (!written) throw new RecordingOwnerChangedError('The recording is gone');
    return written;
  }
}
