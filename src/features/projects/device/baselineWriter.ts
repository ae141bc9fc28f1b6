import { splitIntoChunks } from '#base/splitIntoChunks.ts';
import { localToolFailureKey } from '../failures.ts';
import type { BaselineChange, SyncBridge } from './syncBridge.ts';
import { SnapshotSyncError } from './syncReport.ts';
import { isValidBaselineUpdate, mostBaselineChanges } from './syncState.ts';

/** The shell always writes the whole baseline, so changes within this time are written together. */
const longestWaitMs = 1000;

/** Writes changes of the baseline, one request after the other. */
export class BaselineWriter {
  #waiting: BaselineChange[] = [];
  #last = Promise.resolve();
  #next?: Promise<void>;
  #timer?: ReturnType<typeof setTimeout>;

  constructor(
    private readonly bridge: SyncBridge,
    private readonly projectId: string,
  ) {}

  /** Writes a change within a second. */
  add(change: BaselineChange): void {
    this.#waiting.push(change);
    // Ignore the error here, because the next call of `flush` throws it, too.
    this.#timer ??= setTimeout(() => void this.flush().catch(() => {}), longestWaitMs);
  }

  /** Writes the waiting changes now. Changes that are added during a write are written together after it. */
  flush(): Promise<void> {
    if (this.#waiting.length === 0) return this.#last;
    this.#next ??= this.#last = this.#last.then(() => {
      this.#next = undefined;
      return this.#write();
    });
    return this.#next;
  }

  async #write(): Promise<void> {
    clearTimeout(this.#timer);
    this.#timer = undefined;
    // A path that the shell can't store gets no entry, and is compared again in the next sync.
    const changes = this.#waiting.splice(0).filter(isValidBaselineUpdate);
    for (const part of splitIntoChunks(changes, mostBaselineChanges))
      if (!(await this.bridge.updateBaseline(this.projectId, part, 0)))
        throw new SnapshotSyncError(localToolFailureKey('project_not_bound'));
  }
}
