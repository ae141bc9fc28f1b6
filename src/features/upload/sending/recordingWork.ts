import { RecordingOwnerChangedError } from '../copies/failures.ts';
import { recordings } from '../copies/copyStore.ts';
import { currentPeriod } from '../copies/period.ts';
import type { Copy } from '../copies/copy.ts';

type Changes = Partial<Copy>;

/**
 * Work on one recording. It ends with a `RecordingOwnerChangedError`, at the next thing that it has waited for, once its
 * user has signed out or the recording is being thrown away.
 */
export class RecordingWork {
  readonly #period = currentPeriod();
  /** Stops what is on its way to the service when the user signs out. */
  readonly signal = this.#period.end.signal;

  /** Whether the service knows the upload, and says so. Absent while there is none. */
  isAnswered?: boolean;

  constructor(readonly localId: string) {}

  isFor = (ownerId: number): boolean => this.isCurrent() && this.#period.ownerId === ownerId;

  isCurrent = (): boolean =>
    this.#period === currentPeriod() && !this.#period.discarding.has(this.localId);

  check(): void {
    if (!this.isCurrent()) throw new RecordingOwnerChangedError('Recording owner session changed');
  }

  /** The same, also where another window has thrown it away meanwhile, or sent it. */
  async checkStored(): Promise<void> {
    const copy = await this.after(recordings.get(this.localId));
    if (!copy || copy.discardPending) throw new RecordingOwnerChangedError('The recording is gone');
  }

  async after<Result>(step: Promise<Result>): Promise<Result> {
    const result = await step;
    this.check();
    return result;
  }

  /** Writes what the work has achieved, and gives the recording as it is by then. */
  async update(changes: Changes | ((copy: Copy) => Changes)): Promise<Copy> {
    this.check();
    const written = await recordings.change(this.localId, (copy) => {
      // Another window may have thrown it away.
      if (!this.isFor(copy.ownerId) || copy.discardPending) return undefined;
      return typeof changes === 'function' ? changes(copy) : changes;
    });
    this.check();
    if (!written) throw new RecordingOwnerChangedError('The recording is gone');
    return written;
  }
}
