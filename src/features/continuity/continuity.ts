import { singleFlight } from '#base/singleFlight.ts';
import type { RecordingAudioInput } from '#schema/vorlane/recording/v1/audio_pb.ts';
import {
  type RecordingControl,
  RecordingControlAction,
} from '#schema/vorlane/recording/v1/control_pb.ts';
import type { RealtimeTranscribeClientMessage } from '#schema/vorlane/recording/v1/socket_pb.ts';
import type { RealtimeRecordingSnapshot } from '#schema/vorlane/recording/v1/state_pb.ts';
import { attach, grant } from './steps/attach.ts';
import { recoverAudioPage, restoreAudioCursor } from './device/audioPages.ts';
import {
  captureFrame,
  finishCapture,
  hasPersistedAudio,
  needsAudio,
} from './device/captureFrame.ts';
import { requestControl, resume } from './steps/controls.ts';
import { DeviceRecording, maxResumeFailures } from './device/deviceRecording.ts';
import type { RecordingWaitStage } from './errors.ts';
import type { KeptRecording } from './device/keptRecording.ts';
import { parseRecord } from './device/storedRecording.ts';
import type { LiveClock } from './steps/nextSegment.ts';
import { sendLostTail } from './stopping/lostTail.ts';
import { isUnfinished, readRetained, type RetainedRecordings } from './device/retained.ts';
import { rollover } from './steps/rollover.ts';
import { nextControlSequence, seal, sealWithoutAudio } from './steps/seal.ts';
import { skipToLive } from './steps/skipToLive.ts';
import { receiveSnapshot, refreshSnapshot } from './snapshots.ts';
import { startOptionsOf } from './startOptions.ts';
import { recoverStop } from './stopping/stopRecovery.ts';
import { type SnapshotTest, waitForSnapshot } from './steps/waiting.ts';

/** Nobody goes on with a recording after so long. */
const forgottenAfterMs = 24 * 60 * 60_000;

/** In milliseconds. A hidden page stores its live sound up to two seconds late. */
const liveSoundLag = 3000;

/**
 * In milliseconds, how old the record of a running recording may be. The stored live sound tells the next page how far it
 * had come, and to write the record each time as well costs battery.
 */
const recordAge = { withSound: 10_000, withoutSound: 2000 };

/**
 * This device's side of a recording that the service manages, from its first frame until the service holds it. Whatever
 * happens is stored before it is sent, so that a page that was lost can be followed by another.
 */
export class ManagedRecordingContinuity extends DeviceRecording {
  /** What this device still keeps of a user's recordings, as far as it can be read. */
  static retained(userId: number, { withEnded = false } = {}): ManagedRecordingContinuity[] {
    const { recordings } = readRetained(userId, restoreFor(userId), { isLenient: true });
    return withEnded ? recordings : recordings.filter(isUnfinished);
  }

  /** All that is kept, ended and damaged recordings too, to choose which to continue. Fails when storage cannot be read. */
  static retainedForSelection(userId: number): RetainedRecordings<ManagedRecordingContinuity> {
    return readRetained(userId, restoreFor(userId));
  }

  // What is known of the recording

  get momentId(): number | undefined {
    return this.kept.momentId;
  }

  get runId(): string | undefined {
    return this.kept.runId;
  }

  get incomplete(): boolean {
    return this.kept.audioIncomplete;
  }

  get archived(): boolean {
    return this.kept.recoveryOnly;
  }

  get deletedMomentId(): number | undefined {
    return this.kept.orphanedMomentId;
  }

  get missingBackend(): boolean {
    return this.kept.backendMissing;
  }

  get recoveredPcm(): boolean {
    return this.kept.pcmRecoveryDelivered;
  }

  get incompleteMedia(): boolean {
    return this.kept.incompleteMediaRecovery;
  }

  get retainedAt(): number {
    return this.kept.startedAt;
  }

  /** It never steps back, so that what goes on follows what was recorded before, also when the device's clock was set back. */
  get ownTime(): Date {
    return new Date(this.kept.startedAt + this.elapsedMs);
  }

  /** In milliseconds since the epoch. The record may be some seconds old, and the last frame tells more. */
  get lastHeardAt(): number {
    const { startedAt, recordedAt = 0 } = this.kept;
    return Math.max(recordedAt, startedAt + this.capturedUntilMs);
  }

  get recordedMs(): number {
    return this.kept.recordedMs ?? 0;
  }

  get retainedStart(): RealtimeTranscribeClientMessage | undefined {
    return this.kept.start && { ...this.kept.start };
  }

  get lastTransportSequence(): bigint {
    return this.kept.transportSequence;
  }

  get captureRolloverSupported(): boolean {
    return this.kept.captureRolloverSupported;
  }

  get pendingCaptureIntent(): KeptRecording['captureIntent'] {
    return this.kept.captureIntent;
  }

  get pendingPauseOperationId(): string | undefined {
    const { pendingControl } = this;
    const isPause = pendingControl?.action === RecordingControlAction.PAUSE;
    return isPause ? pendingControl.operationId : undefined;
  }

  get stopRecoveryHandOff(): KeptRecording['stopRecoveryHandOff'] {
    return this.kept.stopRecoveryHandOff;
  }

  get shouldEndAfterPageLoss(): boolean {
    const { endAfterPageLoss, startedAt, start } = this.kept;
    const isToEnd = endAfterPageLoss || Date.now() - startedAt > forgottenAfterMs;
    return isToEnd && !this.stopping && this.generation > 0n && start !== undefined;
  }

  get #isRecoverable(): boolean {
    const { recoveryBlocked, backendMissing, orphanedMomentId } = this.kept;
    return !recoveryBlocked && !backendMissing && orphanedMomentId === undefined;
  }

  /** Whether the recording may be stopped for good without the user. */
  get automaticRecoveryAllowed(): boolean {
    const isToEnd = this.stopping || this.shouldEndAfterPageLoss;
    return isToEnd && this.#isRecoverable && !this.stopRecoveryHandOff;
  }

  /** Whether there is only to wait until the service ends the recording. */
  get handedOffStopObservable(): boolean {
    return this.stopping && this.#isRecoverable && this.stopRecoveryHandOff !== undefined;
  }

  /** The record may be some seconds old: how far the recording had come is told by its stored frames. */
  override async own(): Promise<boolean> {
    const isOwn = await super.own();
    // Without them it goes on as far as its record knows, and whoever connects looks again.
    if (isOwn && this.generation > 0n) await this.restoreAudioCursor().catch(() => {});
    return isOwn;
  }

  // What others find out about it

  enableLiveTranscriptionOnly(): void {
    this.#note({ liveTranscriptionOnly: true });
  }

  setCaptureRolloverSupported(captureRolloverSupported: boolean): void {
    this.#note({ captureRolloverSupported });
  }

  /** What the user asked for while it could not be agreed with the service; nothing once it is. */
  setCaptureIntent(captureIntent: KeptRecording['captureIntent']): void {
    this.assertActive();
    this.#note({ captureIntent });
  }

  /** For the clock of the next page, to be called each second. */
  noteRecorded(recordedMs: number): void {
    this.assertActive();
    const { cursor, elapsedClockTime = 0 } = this.kept;
    Object.assign(this.kept, { recordedMs, recordedAt: Date.now() });
    const age = Math.abs(Date.now() - elapsedClockTime);
    const isToldBySound = recordedMs - Number(cursor.mediaEndMs) <= liveSoundLag;
    // Of what only the record tells, a killed browser has nothing but the backup.
    if (!isToldBySound && age >= recordAge.withoutSound) this.keep({ recordedMs });
    else if (age >= recordAge.withSound) this.save();
  }

  markAudioIncomplete(): void {
    this.#note({ audioIncomplete: true });
  }

  /** The next page ends the recording, and does not ask whether to go on. */
  endWithPage(): void {
    this.#note({ endAfterPageLoss: true });
  }

  blockAutomaticRecovery(): void {
    this.#note({ recoveryBlocked: true });
  }

  /** From now on only the audio of the recording is taken care of. */
  archiveForRecovery(backendMissing = false): void {
    this.#note({ recoveryOnly: true, backendMissing: this.missingBackend || backendMissing });
  }

  archiveDeletedMoment(momentId: number): void {
    if (momentId !== this.momentId) throw new Error('Recording target changed during recovery');
    this.#note({ orphanedMomentId: momentId, recoveryOnly: true });
  }

  /** Counts a failed attempt to go on after a lost page. Tells whether the recording is stopped instead. */
  noteResumeConnectionFailure(): boolean {
    this.assertActive();
    const resumeFailures = Math.min(this.kept.resumeFailures + 1, maxResumeFailures);
    const stopRequested = this.kept.stopRequested || resumeFailures === maxResumeFailures;
    this.keep({ resumeFailures, stopRequested });
    return this.stopping;
  }

  clearResumeConnectionFailures(): void {
    this.#note({ resumeFailures: 0 });
  }

  /** Learns what the uploads have noted about an archived recording. */
  syncMediaRecoveryState(): void {
    const stored = localStorage.getItem(this.key);
    if (stored === null) return;
    const record = parseRecord(this.id, stored);
    if (!record) throw new Error('Recording continuity identity changed during recovery');
    this.kept.pcmRecoveryDelivered = record.pcmRecoveryDelivered === true;
    this.kept.incompleteMediaRecovery = record.incompleteMediaRecovery === true;
  }

  #note(changes: Partial<KeptRecording>): void {
    const names = Object.keys(changes) as (keyof KeptRecording)[];
    if (names.some((name) => this.kept[name] !== changes[name])) this.keep(changes);
  }

  // Its state, as the service tells it

  refresh(): Promise<RealtimeRecordingSnapshot> {
    return refreshSnapshot(this);
  }

  receive(snapshot: RealtimeRecordingSnapshot): boolean {
    return receiveSnapshot(this, snapshot);
  }

  waitFor(
    test: SnapshotTest,
    timeoutMs?: number,
    stage?: RecordingWaitStage,
  ): Promise<RealtimeRecordingSnapshot> {
    return waitForSnapshot(this, test, timeoutMs, stage);
  }

  // Its connections

  startOptions() {
    return startOptionsOf(this);
  }

  /** Later connections begin with the same START. */
  rememberStart(start: RealtimeTranscribeClientMessage): void {
    if (!this.kept.start) this.keep({ start });
  }

  attach = singleFlight((): Promise<void> => attach(this));

  /** At every new connection. It may send once the service has granted it. */
  beginTransport(): void {
    this.transportGeneration = 0n;
  }

  confirmTransport(generation: bigint): void {
    this.grant(generation);
    this.transportGeneration = generation;
    this.sendHeartbeat();
  }

  grant(generation: bigint): void {
    grant(this, generation);
  }

  nextControlSequence(): bigint {
    return nextControlSequence(this);
  }

  sendHeartbeat(): void {
    void this.heartbeat.beat();
  }

  // Its audio

  capture(
    pcm: Uint8Array,
    transportSequence: bigint,
    recordingStartMs: number,
  ): { input: RecordingAudioInput; durable: Promise<void> } {
    return captureFrame(this, pcm, transportSequence, recordingStartMs);
  }

  persisted(): Promise<void> {
    return this.queue.flush();
  }

  finishCapture(isComplete: boolean): Promise<void> {
    return finishCapture(this, isComplete);
  }

  hasPersistedAudio(): Promise<boolean> {
    return hasPersistedAudio(this);
  }

  needsAudio(input: RecordingAudioInput): boolean {
    return needsAudio(this, input);
  }

  recoverAudioPage(afterSequence?: bigint, draining?: boolean) {
    return recoverAudioPage(this, afterSequence, draining);
  }

  restoreAudioCursor(): Promise<void> {
    return restoreAudioCursor(this);
  }

  // What the user asks for

  request(action: RecordingControlAction, liveClock?: LiveClock): Promise<RecordingControl> {
    return requestControl(this, action, liveClock);
  }

  resume(restart?: () => unknown, liveClock?: LiveClock): Promise<void> {
    return resume(this, restart, liveClock);
  }

  seal(control: RecordingControl, socket?: WebSocket): Promise<void> {
    return seal(this, control, socket);
  }

  /** Ends a recording whose last audio does not reach the service. The upload brings it. */
  endWithoutAudio(): Promise<void> {
    return sealWithoutAudio(this);
  }

  rollover(): Promise<void> {
    return rollover(this);
  }

  skipToLive = singleFlight((liveClock?: LiveClock): Promise<void> => skipToLive(this, liveClock));

  /** Before the stop of a recording whose page is gone. */
  sendLostTail(): Promise<void> {
    return sendLostTail(this);
  }

  recoverStop = singleFlight((socket?: WebSocket): Promise<void> => recoverStop(this, socket));

  /** Deletes what is left of a recording that the service holds. */
  async forget(): Promise<void> {
    await this.discard().catch(() => {});
  }
}

const restoreFor = (userId: number) => (record: ConstructorParameters<typeof DeviceRecording>[2]) =>
  new ManagedRecordingContinuity(userId, 0, record);
