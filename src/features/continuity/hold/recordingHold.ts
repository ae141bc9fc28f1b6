import { acquireRecordingControl } from './controlLock.ts';
import type { RecordingControlOwnership } from './controlLease.ts';

/** This page's hold on a recording. Once it has ended, nothing of the page may touch the recording any more. */
export class RecordingHold {
  readonly #end = new AbortController();
  #ownership?: RecordingControlOwnership;

  constructor(private readonly recordingId: string) {}

  /** Fires when the hold ends. */
  get signal(): AbortSignal {
    return this.#end.signal;
  }

  assertActive(): void {
    // A lease that ran out is noticed only when it is looked at.
    this.#ownership?.isOwned();
    this.signal.throwIfAborted();
  }

  /** Keeps other pages from the recording. Tells whether none of them has it. */
  async take(): Promise<boolean> {
    this.assertActive();
    if (this.#ownership) return true;
    const ownership = await acquireRecordingControl(this.recordingId);
    if (!ownership) return false;
    this.#ownership = ownership;
    const lose = () => {
      if (this.#ownership === ownership)
        this.leave(new DOMException('Recording ownership was lost', 'AbortError'));
    };
    ownership.signal.addEventListener('abort', lose, { once: true });
    if (!ownership.isOwned()) lose();
    if (this.signal.aborted) ownership.release();
    this.signal.throwIfAborted();
    return true;
  }

  /** Ends the hold. What is returned still keeps other pages away, until it is released. */
  leave(reason: Error): RecordingControlOwnership | undefined {
    const ownership = this.#ownership;
    this.#ownership = undefined;
    this.#end.abort(reason);
    return ownership;
  }
}
