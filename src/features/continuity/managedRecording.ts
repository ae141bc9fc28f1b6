import { backUpRecord, deleteBackup } from '#base/backups.ts';
import { isDiskFull } from '#base/isDiskFull.ts';
import { withSoftTimeout } from '#base/withSoftTimeout.ts';
import { currentTake } from '#features/recorderState/currentTake.ts';
import { isMiniProgram } from '#hosts/miniProgram.ts';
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
import { Heartbeat } from './steps/heartbeat.ts';
import { fromRecord, type KeptRecording, recordMaker } from './device/keptRecording.ts';
import { keptRecordingPrefix, type StoredRecording } from './device/storedRecording.ts';
import { newRecording, startOf } from './device/newRecording.ts';
import { RecordingHold } from './hold/recordingHold.ts';
import { RecordingPersistenceQueue } from './device/persistenceQueue.ts';
import type { NewPcmFrame } from './device/continuityDatabase.ts';
import { prunePcmFrames, putPcmFrames } from './device/pcmStore.ts';

export const hasEnded = (snapshot?: RealtimeRecordingSnapshot): boolean =>
  snapshot?.state === RecordingState.STOPPED || snapshot?.state === RecordingState.CANCELLED;

/** After so many failures a recording is not continued any more. */
export const maxResumeFailures = 2;

/**
 * In seconds, how much sound is worth a write of its own: each wakes the whole browser, and words that nobody reads may
 * wait for the next second of the recorder's file. A phone that records by itself waits for every frame.
 */
function soundOfWrite(): number {
  if (currentTake()?.sound?.phone) return 0;
  return document.hidden ? 1.5 : 0.6;
}

/** The queue holds what is said meanwhile. */
const storePatienceMs = 5000;
/** Frames of 200 ms: more than a live-only recording ever catches up on, should another page hold the store. */
const framesInMemory = 64;

/** Where the capture is in its segment, and how far that is stored. */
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
 * What the store answers. Where the service needs only what is said now, the recording goes on without a store that is
 * damaged, or that another page keeps from answering: the recorder has a file of its own elsewhere. On a full device that
 * would not grow, either.
 */
export async function orWithoutStore<Result>(
  managed: ManagedRecording,
  ask: () => Promise<Result>,
  instead: () => Result,
): Promise<Result> {
  if (!managed.liveOnly) return ask();
  // To wait for it once more would cost the sound that comes in meanwhile.
  if (managed.isStoreSilent) return instead();
  const work = ask();
  const answered = work.then((result) => ({ result }));
  const answer = await withSoftTimeout(answered, storePatienceMs).catch((failure: unknown) => {
    if (isDiskFull(failure)) throw failure;
    reportUnexpectedError(failure);
  });
  if (answer) return answer.result;
  managed.isStoreSilent = true;
  const hearAgain = () => void (managed.isStoreSilent = false);
  work.then(hearAgain, hearAgain);
  return instead();
}

/**
 * This device's side of a recording that the service manages, from its first frame until the service holds it. Whatever
 * happens is stored before it is sent, so that a page that was lost can be followed by another: `kept` outlives the page,
 * and is changed by `keep`. What can happen to the recording is told in the folders beside this file.
 */
export class ManagedRecording {
  readonly kept: KeptRecording;
  readonly key: string;

  /** The last captured frame, which may not be stored yet, and the samples of the segment up to it. */
  cursor: RecordingAudioCursor;
  sampleCount: number;

  /** For which generation the current connection may send; 0 for none. */
  transportGeneration = 0n;
  /** Capture must go on from now: nothing that is stored is sent any more. */
  liveEdgeRequired = false;
  /** The last frame found the queue full. */
  liveCacheBacklogged = false;
  /** It has left something unanswered, and still does. */
  isStoreSilent = false;
  /** What was captured last, stored where that is possible, in the order of its numbers. */
  newestFrames: NewPcmFrame[] = [];
  /** Called whenever frames of the current segment have been stored. */
  onAudioPersisted?: () => void;

  /** Told of every snapshot that was accepted. */
  readonly snapshotListeners = new Set<(snapshot: RealtimeRecordingSnapshot) => void>();
  /** What was deleted last from the stored frames. */
  prunedCursor?: RecordingAudioCursor;

  /** The controls under way, by action; a STOP that has succeeded stays. */
  readonly requests = new Map<RecordingControlAction, Promise<RecordingControl>>();
  /** Where the capture was before it went on in the segment of a SKIP_TO_LIVE. */
  placeBeforeSkip?: CapturePlace;

  /** Opened only to finish a stop. */
  recoverySocket?: WebSocket;
  /** When the service last got more audio of a stopped recording on the recorder's own connection. */
  stopProgress?: { socket: WebSocket; sequence: bigint; at: number };

  readonly heartbeat: Heartbeat;
  readonly queue: RecordingPersistenceQueue<CapturedFrame>;
  readonly #hold: RecordingHold;
  readonly #toRecord = recordMaker();
  readonly #madeAt = performance.now();
  readonly #elapsedBefore: number;

  /** Begins a recording, or takes up the one that was stored. */
  constructor(userId: number, sampleRate: number, record?: StoredRecording) {
    this.kept = record ? fromRecord(record, isMiniProgram()) : newRecording(sampleRate);
    this.key = keptRecordingPrefix(userId) + this.kept.id;
    this.cursor = this.kept.cursor;
    this.sampleCount = this.kept.sampleCount;
    this.#elapsedBefore = this.#elapsedWithoutPage();
    this.#hold = new RecordingHold(this.id);
    this.heartbeat = new Heartbeat(() => this.#presence(), this.signal);
    this.signal.addEventListener('abort', () => this.closeRecoverySocket());
    this.queue = new RecordingPersistenceQueue(
      (frames) => this.#store(frames),
      undefined,
      () => soundOfWrite() * pcmBytesPerSecond(this.segment.sampleRate),
    );
    if (!record) this.save();
  }

  /** Time without a page counts as recording time. */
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

  /** The service needs only what is said now; the whole audio comes with the upload. */
  get liveOnly(): boolean {
    return this.snapshot?.liveTranscriptionOnlyEnabled ?? this.kept.liveTranscriptionOnly;
  }

  get stopping(): boolean {
    return this.kept.stopRequested || this.snapshot?.state === RecordingState.STOPPING;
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

  /** The recording is stopped, because it could not be continued after its page was lost. */
  get resumeAbandoned(): boolean {
    return this.kept.resumeFailures >= maxResumeFailures && this.stopping;
  }

  /** The service takes audio of this device now. */
  get captureReady(): boolean {
    return this.snapshot?.captureReady === true && this.snapshot.generation === this.generation;
  }

  get transportReady(): boolean {
    return this.generation > 0n && this.generation === this.transportGeneration;
  }

  /** How long the recording had lasted at the end of its last frame, pauses included. */
  get capturedUntilMs(): number {
    const { elapsedStartMs, mediaStartMs } = this.segment;
    return Number(elapsedStartMs + this.cursor.mediaEndMs - mediaStartMs);
  }

  /** How long the recording has lasted, pauses included. */
  get elapsedMs(): number {
    const passed = this.#elapsedBefore + performance.now() - this.#madeAt;
    return Math.max(0, Math.floor(Math.max(passed, this.capturedUntilMs)));
  }

  /** It never steps back, so that what goes on follows what was recorded before, also when the device's clock was set back. */
  get ownTime(): Date {
    return new Date(this.kept.startedAt + this.elapsedMs);
  }

  /** Fails when this device is full. Returns what it has written. */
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

  /** As `keep`, but writes nothing where all of it is known. */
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

  /** Captures in that segment from now on. */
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
    this.newestFrames = [...this.newestFrames, ...stored].slice(-framesInMemory);
    const { cursor, frame } = frames.at(-1)!;
    // Whoever controls the recording after this page finds in the store how far its frames have come.
    if (this.signal.aborted || cursor.segmentId !== this.segment.segmentId) return;
    Object.assign(this.kept, { cursor, sampleCount: frame.sampleCount });
    this.onAudioPersisted?.();
  }

  /** Fires when this page must not touch the recording any more. */
  get signal(): AbortSignal {
    return this.#hold.signal;
  }

  /** Asked before every step, and after everything that it has waited for. */
  assertActive(): void {
    this.#hold.assertActive();
  }

  /** Keeps other pages from the recording, unless one of them has it: see `takeControl`. */
  hold(): Promise<boolean> {
    return this.#hold.take();
  }

  /** Leaves the recording to other pages, with all that is stored of it. */
  dispose(reason: Error = new DOMException('Recording was left', 'AbortError')): void {
    const control = this.#hold.leave(reason);
    const release = () => control?.release();
    // The next page goes on behind the last stored frame.
    if (this.queue.isEmpty) release();
    else this.queue.flush().then(release, release);
  }

  /** Deletes all that this device has of the recording. */
  async discard(): Promise<void> {
    const reason = new DOMException('Recording was discarded', 'AbortError');
    const control = this.#hold.leave(reason);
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

  /** Deletes what is left of a recording that the service holds. */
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
