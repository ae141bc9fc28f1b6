import { backUpRecord, deleteBackup } from '#base/backups.ts';
import type {
  RecordingAudioCursor,
  RecordingAudioSegment,
} from '#schema/vorlane/recording/v1/audio_pb.ts';
import {
  type RecordingControl,
  RecordingControlAction,
} from '#schema/vorlane/recording/v1/control_pb.ts';
import {
  type RealtimeRecordingSnapshot,
  RecordingState,
} from '#schema/vorlane/recording/v1/state_pb.ts';
import { continueElapsedClock } from './device/elapsedClock.ts';
import type { KeptRecording } from './device/keptRecording.ts';
import { LiveSound } from './device/liveSound.ts';
import { prunePcmFrames } from './device/pruneFrames.ts';
import { recordMaker } from './device/recordJson.ts';
import { keptRecordingPrefix } from './device/storedRecording.ts';
import type { RecordingControlOwnership } from './hold/controlLease.ts';
import { capturedUntilMs, isLiveOnly, isResumeAbandoned, isStopping } from './lostRecording.ts';
import { Heartbeat } from './steps/heartbeat.ts';

/**
 * A managed recording whose lock this page has. Each change is stored before it is sent, so that another page can
 * continue the recording if this page is lost. `takeRecording` and `beginRecording` create these objects.
 */
export class ManagedRecording {
  readonly key: string;

  /** The generation for which the service accepts audio on the current connection, or 0 if it accepts none. */
  transportGeneration = 0n;
  /** Set when the recording has to skip its unsent audio, and continue with the current sound. */
  liveEdgeRequired = false;
  /** Set when the queue had no room for the last frame. */
  liveCacheBacklogged = false;
  /** Called with each snapshot that was accepted. */
  readonly snapshotListeners = new Set<(snapshot: RealtimeRecordingSnapshot) => void>();
  /** The running requests by action. A STOP that has succeeded stays here, so that it isn't sent again. */
  readonly requests = new Map<RecordingControlAction, Promise<RecordingControl>>();
  /** A connection that is used only to finish a stop. */
  recoverySocket?: WebSocket;

  readonly heartbeat: Heartbeat;
  readonly sound: LiveSound;
  readonly #end = new AbortController();
  readonly #toRecord = recordMaker();
  readonly #elapsedClock: () => number;

  constructor(
    userId: number,
    /** Everything that the next page needs. All other fields end with this page. */
    readonly kept: KeptRecording,
    private readonly control: RecordingControlOwnership,
  ) {
    this.key = keptRecordingPrefix(userId) + this.kept.id;
    this.#elapsedClock = continueElapsedClock(kept);
    control.signal.addEventListener('abort', () =>
      this.#end.abort(new DOMException('Recording ownership was lost', 'AbortError')),
    );
    this.heartbeat = new Heartbeat(this);
    this.signal.addEventListener('abort', () => this.closeRecoverySocket());
    this.sound = new LiveSound(this);
  }

  get id(): string {
    return this.kept.id;
  }

  get generation(): bigint {
    return this.kept.generation;
  }

  get segment(): RecordingAudioSegment {
    return this.kept.segment;
  }

  /** The position of the last captured frame, which may not be stored yet. */
  get cursor(): RecordingAudioCursor {
    return this.sound.captured.cursor;
  }

  get snapshot(): RealtimeRecordingSnapshot | undefined {
    return this.kept.snapshot;
  }

  get pendingControl(): RecordingControl | undefined {
    return this.kept.pendingControl;
  }

  /** Whether the service needs only the current sound. Missing sound comes later with the upload. */
  get liveOnly(): boolean {
    return isLiveOnly(this.kept);
  }

  get stopping(): boolean {
    return isStopping(this.kept);
  }

  get resuming(): boolean {
    const isResume = (control?: RecordingControl) =>
      control?.action === RecordingControlAction.RESUME;
    return (
      isResume(this.pendingControl) ||
      isResume(this.snapshot?.pendingControl) ||
      this.snapshot?.state === RecordingState.RESUMING
    );
  }

  /** Whether the recording is being stopped, because attempts to continue it have failed. */
  get resumeAbandoned(): boolean {
    return isResumeAbandoned(this.kept);
  }

  /** Whether the service accepts audio of this device now. */
  get captureReady(): boolean {
    return this.snapshot?.captureReady === true && this.snapshot.generation === this.generation;
  }

  get transportReady(): boolean {
    return this.generation > 0n && this.generation === this.transportGeneration;
  }

  /** Returns how long the recording has lasted, including pauses. */
  get elapsedMs(): number {
    return Math.max(0, Math.floor(Math.max(this.#elapsedClock(), capturedUntilMs(this))));
  }

  /**
   * Returns the time by which the sound of this recording is sorted. It never goes back, even if the device's clock is
   * changed.
   */
  get ownTime(): Date {
    return new Date(this.kept.startedAt + this.elapsedMs);
  }

  /** Writes `kept` to local storage, and returns the record. Throws if the device is full. */
  save(): string {
    Object.assign(this.kept, { elapsedMs: this.elapsedMs, elapsedClockTime: Date.now() });
    const record = JSON.stringify(this.#toRecord(this.kept));
    localStorage.setItem(this.key, record);
    return record;
  }

  /** Changes `kept`, and writes it to local storage and to the backup. */
  keep(changes: Partial<KeptRecording>): void {
    Object.assign(this.kept, changes);
    backUpRecord(this.key, this.save());
  }

  keepIfChanged(changes: Partial<KeptRecording>): void {
    const names = Object.keys(changes) as (keyof KeptRecording)[];
    if (names.some((name) => this.kept[name] !== changes[name])) this.keep(changes);
  }

  /** Aborted when this page may no longer change the recording. */
  get signal(): AbortSignal {
    return this.#end.signal;
  }

  /** Throws if this page may no longer change the recording. Call this before every step, and after every `await`. */
  assertActive(): void {
    // `isOwned` also ends the control if its lease has expired.
    this.control.isOwned();
    this.signal.throwIfAborted();
  }

  /** Ends the work of this page. Returns the control, which still keeps other pages away, only to the first caller. */
  #leave(reason: Error): RecordingControlOwnership | undefined {
    if (this.signal.aborted) return undefined;
    this.#end.abort(reason);
    return this.control;
  }

  /** Ends the work of this page on the recording. All stored data stays for other pages. */
  dispose(reason: Error = new DOMException('Recording was left', 'AbortError')): void {
    const control = this.#leave(reason);
    const release = () => control?.release();
    // Store all frames before another page can continue the recording.
    if (this.sound.isStored) release();
    else this.sound.flush().then(release, release);
  }

  /** Deletes everything that this device stores about the recording. */
  async discard(): Promise<void> {
    const reason = new DOMException('Recording was discarded', 'AbortError');
    const control = this.#leave(reason);
    try {
      const removal = deleteBackup(this.key).finally(() => localStorage.removeItem(this.key));
      const [flushed] = await Promise.allSettled([this.sound.flush(), removal]);
      await prunePcmFrames(this.id);
      if (flushed.status === 'rejected') throw flushed.reason;
    } finally {
      control?.release();
    }
  }

  /** Deletes the data of a recording that the service has stored. Ignores failures. */
  async discardIfPossible(): Promise<void> {
    await this.discard().catch(() => {});
  }

  closeRecoverySocket(): void {
    this.recoverySocket?.close();
    this.recoverySocket = undefined;
  }
}
