import { acquireRecordingControl } from './controlLock.ts';
import type { RecordingControlOwnership } from './controlLease.ts';

/** The hold of this page on a recording. After it has ended, nothing on this page may change the recording. */
export class RecordingHold {
  readonly #end = new AbortController();
  #ownership?: RecordingControlOwnership;

  constructor(private readonly recordingId: string) {}

  /** Aborted when the hold ends. */
  get signal(): AbortSignal {
    return this.#end.signal;
  }

  assertActive(): void {
    // `isOwned` also ends the hold if the lease has expired.
    this.#ownership?.isOwned();
    this.signal.throwIfAborted();
  }

  /** Takes control of the recording, and returns whether that worked. */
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

  /** Ends the hold. The returned control still keeps other pages away until it is released. */
  leave(reason: Error): RecordingControlOwnership | undefined {
    const ownership = this.#ownership;
    this.#ownership = undefined;
    this.#end.abort(reason);
    return ownership;
  }
}
