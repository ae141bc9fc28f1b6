import { backUpRecord, deleteBackup } from '#base/backups.ts';
import { isDiskFull } from '#base/isDiskFull.ts';
import { withSoftTimeout } from '#base/withSoftTimeout.ts';
import { currentTake } from '#features/recorderState/currentTake.ts';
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
  RecordingCaptureState,
  RecordingState,
} from '#schema/vorlane/recording/v1/state_pb.ts';
import { pcmBytesPerSecond } from './pcm.ts';
import { reportUnexpectedError } from '#transport/telemetry/reportUnexpectedError.ts';
import {
  capturedUntilMs,
  hasEnded,
  isLiveOnly,
  isResumeAbandoned,
  isStopping,
} from './lostRecording.ts';
import { Heartbeat } from './steps/heartbeat.ts';
import { type KeptRecording, recordMaker } from './device/keptRecording.ts';
import { keptRecordingPrefix } from './device/storedRecording.ts';
import { startOf } from './device/newRecording.ts';
import type { RecordingControlOwnership } from './hold/controlLease.ts';
import { RecordingPersistenceQueue } from './device/persistenceQueue.ts';
import type { NewPcmFrame } from './device/continuityDatabase.ts';
import { deletePcmFrames, prunePcmFrames, putPcmFrames } from './device/pcmStore.ts';

/** Returns how many seconds of sound are collected for one write. Each write wakes up the whole browser. */
function secondsPerWrite(): number {
  // An iPhone delivers more frames only when the previous ones are stored, so store each frame at once.
  if (currentTake()?.sound?.phone) return 0;
  // In a hidden page, the frames wait for the encoder's next chunk, which comes every second, and are written at the
  // same time. In a visible page, the user would have to wait longer for the live transcript.
  return document.hidden ? 1.5 : 0.6;
}

/**
 * If the database doesn't respond within this time, a live-only recording continues without it. Until then, new frames
 * wait in `queue`, which holds 8 seconds of sound at 16 kHz, but only 2.7 at 48 kHz. What doesn't fit is missing in
 * live transcription.
 */
const storePatienceMs = 5000;
/**
 * At least this many of the newest frames stay in memory, in case the database doesn't respond. They hold more sound
 * than a live-only recording ever sends again.
 */
export const framesInMemory = 64;

/** The position of the capture in its segment, and how much of the segment is stored. */
interface CapturePlace {
  segment: RecordingAudioSegment;
  cursor: RecordingAudioCursor;
  sampleCount: number;
  stored: { cursor: RecordingAudioCursor; sampleCount: number };
}

interface CapturedFrame {
  cursor: RecordingAudioCursor;
  frame: NewPcmFrame & { sampleCount: number };
}

/**
 * Returns the result of a database request, or `instead` if the database fails during a live-only recording. Throws if
 * the disk is full, and this device has no other copy of the sound.
 */
export async function orWithoutStore<Result>(
  managed: ManagedRecording,
  ask: () => Promise<Result>,
  instead: () => Result,
): Promise<Result> {
  if (!managed.liveOnly) return ask();
  // Don't wait for the database again, because the sound of that time would be lost.
  if (managed.isStoreUnresponsive) return instead();
  const work = ask();
  const answered = work.then((result) => ({ result }));
  const answer = await withSoftTimeout(answered, storePatienceMs).catch((failure: unknown) => {
    if (isDiskFull(failure) && !managed.canRecordOnFullDisk()) throw failure;
    reportUnexpectedError(failure);
  });
  if (answer) return answer.result;
  managed.isStoreUnresponsive = true;
  const markResponsive = () => void (managed.isStoreUnresponsive = false);
  work.then(markResponsive, markResponsive);
  return instead();
}

/**
 * A managed recording whose lock this page has. Each change is stored before it is sent, so that another page can
 * continue the recording if this page is lost. `takeRecording` and `beginRecording` create these objects.
 */
export class ManagedRecording {
  readonly key: string;

  /**
   * The position of the last captured frame, which may not be stored yet. `sampleCount` is the number of samples in the
   * segment up to the end of that frame.
   */
  cursor: RecordingAudioCursor;
  sampleCount: number;

  /** The generation for which the service accepts audio on the current connection, or 0 if it accepts none. */
  transportGeneration = 0n;
  /** Set when the recording has to skip its unsent audio, and continue with the current sound. */
  liveEdgeRequired = false;
  /** Set when the queue had no room for the last frame. */
  liveCacheBacklogged = false;
  /** Set while the database hasn't responded to an earlier request. */
  isStoreUnresponsive = false;
  /** The newest captured frames, even if the database could not store them. */
  newestFrames: NewPcmFrame[] = [];
  /** Whether the disk has the sound as a file, too. Old live audio is then deleted from the disk. */
  isFileOnDisk = (): boolean => false;
  /** Whether the recording continues if the disk has no room for live audio. */
  canRecordOnFullDisk = (): boolean => false;
  /** Called when frames of the current segment have been stored. */
  onAudioPersisted?: () => void;

  /** Called with each snapshot that was accepted. */
  readonly snapshotListeners = new Set<(snapshot: RealtimeRecordingSnapshot) => void>();
  /** The position up to which stored frames were last deleted. */
  prunedCursor?: RecordingAudioCursor;

  /** The running requests by action. A STOP that has succeeded stays here, so that it isn't sent again. */
  readonly requests = new Map<RecordingControlAction, Promise<RecordingControl>>();
  /** The position of the capture before a SKIP_TO_LIVE, in case the service refuses the skip. */
  placeBeforeSkip?: CapturePlace;

  /** A connection that is used only to finish a stop. */
  recoverySocket?: WebSocket;
  /** When the service last received more audio of a stopped recording over the recorder's own connection. */
  stopProgress?: { socket: WebSocket; sequence: bigint; at: number };

  readonly heartbeat: Heartbeat;
  readonly queue: RecordingPersistenceQueue<CapturedFrame>;
  readonly #end = new AbortController();
  readonly #toRecord = recordMaker();
  readonly #madeAt = performance.now();
  readonly #elapsedBefore: number;

  constructor(
    userId: number,
    readonly kept: KeptRecording,
    private readonly control: RecordingControlOwnership,
  ) {
    this.key = keptRecordingPrefix(userId) + this.kept.id;
    this.cursor = this.kept.cursor;
    this.sampleCount = this.kept.sampleCount;
    this.#elapsedBefore = this.#elapsedWithoutPage();
    control.signal.addEventListener('abort', () =>
      this.#end.abort(new DOMException('Recording ownership was lost', 'AbortError')),
    );
    this.heartbeat = new Heartbeat(() => this.#presence(), this.signal);
    this.signal.addEventListener('abort', () => this.closeRecoverySocket());
    this.queue = new RecordingPersistenceQueue(
      (frames) => this.#store(frames),
      undefined,
      () => secondsPerWrite() * pcmBytesPerSecond(this.segment.sampleRate),
    );
  }

  /** Returns how long the recording had lasted when this page took over, including the time without a page. */
  #elapsedWithoutPage(): number {
    const { elapsedMs, elapsedClockTime, startedAt } = this.kept;
    if (elapsedMs === undefined) return Date.now() - startedAt;
    return elapsedMs + Math.max(0, Date.now() - (elapsedClockTime ?? Date.now()));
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
    const passed = this.#elapsedBefore + performance.now() - this.#madeAt;
    return Math.max(0, Math.floor(Math.max(passed, capturedUntilMs(this))));
  }

  /**
   * Returns the time by which the sound of this recording is sorted. It never goes back, even if the device's clock is
   * changed.
   */
  get ownTime(): Date {
    return new Date(this.kept.startedAt + this.elapsedMs);
  }

  /** Writes the record to local storage, and returns it. Throws if the device is full. */
  save(): string {
    Object.assign(this.kept, { elapsedMs: this.elapsedMs, elapsedClockTime: Date.now() });
    const record = JSON.stringify(this.#toRecord(this.kept));
    localStorage.setItem(this.key, record);
    return record;
  }

  keep(changes: Partial<KeptRecording>): void {
    Object.assign(this.kept, changes);
    backUpRecord(this.key, this.save());
  }

  /** Calls `keep`, but only if one of the values has changed. */
  note(changes: Partial<KeptRecording>): void {
    const names = Object.keys(changes) as (keyof KeptRecording)[];
    if (names.some((name) => this.kept[name] !== changes[name])) this.keep(changes);
  }

  get place(): CapturePlace {
    const { segment, cursor, sampleCount, kept } = this;
    const stored = { cursor: kept.cursor, sampleCount: kept.sampleCount };
    return { segment, cursor, sampleCount, stored };
  }

  set place({ segment, cursor, sampleCount, stored }: CapturePlace) {
    Object.assign(this.kept, { segment, ...stored });
    Object.assign(this, { cursor, sampleCount });
  }

  /** Continues the capture in this segment. */
  enterSegment(segment: RecordingAudioSegment): void {
    const beginning = { cursor: startOf(segment), sampleCount: 0 };
    this.place = { segment, ...beginning, stored: beginning };
  }

  async #store(frames: CapturedFrame[]): Promise<void> {
    const stored = frames.map(({ frame }) => frame);
    await orWithoutStore(
      this,
      () => putPcmFrames(stored),
      () => {},
    );
    this.newestFrames = [...this.newestFrames, ...stored];
    if (this.newestFrames.length >= 2 * framesInMemory) this.#dropOldFrames();
    const { cursor, frame } = frames.at(-1)!;
    // Don't change the stored position for a frame of an earlier segment, or if this page has lost the recording.
    if (this.signal.aborted || cursor.segmentId !== this.segment.segmentId) return;
    Object.assign(this.kept, { cursor, sampleCount: frame.sampleCount });
    this.onAudioPersisted?.();
  }

  /**
   * Deletes old frames from memory. If the disk has the sound as a file, a live-only recording doesn't need them there
   * either.
   */
  #dropOldFrames(): void {
    const old = this.newestFrames.slice(0, -framesInMemory);
    this.newestFrames = this.newestFrames.slice(-framesInMemory);
    // If this fails, the frames stay until the recording has ended.
    if (this.liveOnly && this.isFileOnDisk()) deletePcmFrames(old).catch(() => {});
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
    if (this.queue.isEmpty) release();
    else this.queue.flush().then(release, release);
  }

  /** Deletes everything that this device stores about the recording. */
  async discard(): Promise<void> {
    const reason = new DOMException('Recording was discarded', 'AbortError');
    const control = this.#leave(reason);
    try {
      const removal = deleteBackup(this.key).finally(() => localStorage.removeItem(this.key));
      const [flushed] = await Promise.allSettled([this.queue.flush(), removal]);
      await prunePcmFrames(this.id);
      this.sampleCount = 0;
      this.kept.sampleCount = 0;
      if (flushed.status === 'rejected') throw flushed.reason;
    } finally {
      control?.release();
    }
  }

  /** Deletes the data of a recording that the service has stored. Ignores failures. */
  async forget(): Promise<void> {
    await this.discard().catch(() => {});
  }

  closeRecoverySocket(): void {
    this.recoverySocket?.close();
    this.recoverySocket = undefined;
  }

  #presence() {
    const { liveOnly, transportReady, snapshot, generation, kept } = this;
    if (!liveOnly || !transportReady || hasEnded(snapshot)) return undefined;
    const isPaused =
      snapshot?.state === RecordingState.PAUSED || snapshot?.state === RecordingState.PAUSING;
    const state = isPaused ? RecordingCaptureState.PAUSED : RecordingCaptureState.CAPTURING;
    const recording = { recordingId: this.id };
    return { recording, generation, captureToken: kept.token, state };
  }
}
