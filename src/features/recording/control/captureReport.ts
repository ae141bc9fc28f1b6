import { backoffDelay } from '#base/backoffDelay.ts';
import { onFocusOrReconnect } from '#base/onFocusOrReconnect.ts';
import { withSoftTimeout } from '#base/withSoftTimeout.ts';
import { isConflictError, RecordingControlWaitTimeout } from '#features/continuity/errors.ts';
import { recordingControlWaitMs } from '#features/continuity/limits.ts';
import { hasEnded } from '#features/continuity/lostRecording.ts';
import { type ManagedRecording } from '#features/continuity/managedRecording.ts';
import { refreshSnapshot } from '#features/continuity/snapshots.ts';
import { requestControl } from '#features/continuity/steps/controls.ts';
import { dropPendingControl } from '#features/continuity/steps/pendingControl.ts';
import { requestResume } from '#features/continuity/steps/resume.ts';
import { seal } from '#features/continuity/steps/seal.ts';
import { waitForSnapshot } from '#features/continuity/steps/waiting.ts';
import { sendBeforePause } from '#features/realtime/audio/drain.ts';
import { finishRealtimeCapture } from '#features/realtime/audio/realtimeCapture.ts';
import {
  forgetCaptureIntent,
  rememberCaptureIntent,
} from '#features/realtime/channel/captureIntent.ts';
import { goOnWithoutTranscription } from '#features/realtime/channel/transcriptionLoss.ts';
import {
  catchUpWithRecording,
  isTranscriptionGivenUp,
  replaceConnection,
  retryRealtimeTranscription,
} from '#features/realtime/transcription.ts';
import { endError, showError } from '#features/recorderState/changes.ts';
import { currentMediaEndMs, type IsCurrent } from '#features/recorderState/currentTake.ts';
import { isPassingFailure } from '#features/recorderState/recorderErrorMessage.ts';
import { useRecorderStore, writeRecorder } from '#features/recorderState/recorderStore.ts';
import type { TakePhase } from '#features/recorderState/state.ts';
import { RecordingControlAction } from '#schema/vorlane/recording/v1/control_pb.ts';
import {
  type RealtimeRecordingSnapshot,
  RecordingState,
} from '#schema/vorlane/recording/v1/state_pb.ts';
import { isNotFoundError, isRefusal } from '#transport/failures/errors.ts';
import {
  controlErrorMessage,
  hasAudience,
  isDeviceFull,
  showServiceReason,
} from './controlMessages.ts';

const { PAUSED } = RecordingState;

/** The part of a take that its report uses. */
interface ReportedTake {
  readonly managed?: ManagedRecording;
  readonly phase: TakePhase;
  readonly isCurrent: IsCurrent;
  readonly control: { captureFlush?: Promise<unknown> };
}

/** Whether the recording is still paused: it has neither continued nor ended. */
export const isStillPaused = (take: ReportedTake): boolean =>
  take.isCurrent() && take.phase === 'paused' && !take.managed?.stopping;

/**
 * Waits until the sound from before the pause is stored. If that has failed, tries again, because a full disk may have
 * room now.
 */
export const untilSoundStored = ({ control }: ReportedTake): Promise<unknown> | undefined =>
  (control.captureFlush = control.captureFlush?.catch(() => finishRealtimeCapture()));

/**
 * Whether the recording can continue on this device although the request has failed. If its moment was deleted
 * elsewhere, the service doesn't find it.
 */
const isHarmless = (failure: unknown): boolean =>
  isPassingFailure(failure) || isConflictError(failure) || isNotFoundError(failure);

/**
 * How long a recording waits for the service before it continues. The wait is longer if the service needs every frame.
 */
const patienceMs = { live: 1000, everyFrame: 10_000 };

type Intent = 'paused' | 'active';

/**
 * Reports to the service whether the user wants a managed recording to stay paused or to continue. Retries until the
 * service has confirmed this.
 */
export class CaptureReport {
  #isRunning = false;
  /** How many attempts have failed in a row. */
  #failures = 0;
  #shownFailure?: string;
  /** Ends the delay before the next attempt. */
  #wake?: () => void;
  /** Ends `untilResumed`. Called with an error if the service has refused. */
  #endUntilResumed?: (refusal?: unknown) => void;

  constructor(
    private readonly take: ReportedTake,
    private readonly managed: ManagedRecording,
  ) {}

  /** Stores what the user wants, and reports it to the service as soon as possible. */
  setIntent(intent: Intent): void {
    rememberCaptureIntent(intent);
    this.#resetFailures();
    this.#wake?.();
    if (intent === 'paused') this.#endUntilResumed?.();
    writeRecorder({ pausing: intent === 'paused' });
    void this.#reportUntilConfirmed();
  }

  /** Waits until the service lets the recording continue, or until a timeout. Throws if the service refuses. */
  async untilResumed(): Promise<void> {
    const resumed = new Promise<void>((resolve, reject) => {
      this.#endUntilResumed = (refusal) => (refusal ? reject(refusal) : resolve());
    });
    this.setIntent('active');
    const isCutOff = useRecorderStore.getState().transcribeStatus === 'degraded';
    const ms = this.managed.liveOnly || isCutOff ? patienceMs.live : patienceMs.everyFrame;
    await withSoftTimeout(resumed, ms).finally(() => (this.#endUntilResumed = undefined));
  }

  /** Whether the service still has to confirm that the recording has paused or continued. */
  get isUnconfirmed(): boolean {
    return this.managed.kept.captureIntent !== undefined;
  }

  /** Whether the last request has failed. */
  get hasFailed(): boolean {
    return this.#failures > 0;
  }

  /** Whether the recording has continued without waiting for the service, which may still respond. */
  get #isAhead(): boolean {
    const { take, managed } = this;
    const isRunning = take.isCurrent() && take.phase === 'recording' && !managed.stopping;
    // The restart of live transcription also resumes the recording at the service.
    return isRunning && !isTranscriptionGivenUp();
  }

  /** What the user wants, until the service has confirmed it or the report is no longer needed. */
  get #unconfirmedIntent(): Intent | undefined {
    const { kept, snapshot, signal } = this.managed;
    const isWanted = isStillPaused(this.take) || this.#isAhead;
    return isWanted && !hasEnded(snapshot) && !signal.aborted ? kept.captureIntent : undefined;
  }

  async #reportUntilConfirmed(): Promise<void> {
    if (this.#isRunning) return;
    this.#isRunning = true;
    try {
      while (this.#unconfirmedIntent) await this.#attempt();
    } finally {
      this.#isRunning = false;
    }
    this.#endUntilResumed?.();
    if (this.take.isCurrent()) writeRecorder({ pausing: false });
  }

  async #attempt(): Promise<void> {
    const intent = this.#unconfirmedIntent;
    try {
      await this.#sendNextRequest();
      this.#resetFailures();
      // The recording has continued without waiting for the service. Now that the service responds, start live
      // transcription again.
      if (this.take.phase === 'recording') retryRealtimeTranscription();
    } catch (failure) {
      // If the user has changed their mind during the request, try again at once.
      if (this.#unconfirmedIntent !== intent) return;
      if (this.#isAhead) return goOnWithoutTranscription();
      // The sound that the service waits for may be stuck in the connection.
      if (failure instanceof RecordingControlWaitTimeout && failure.stage) replaceConnection();
      this.#handleFailure(failure);
      writeRecorder({ pausing: false });
      if (this.#unconfirmedIntent) await this.#untilNextAttempt();
    }
  }

  /**
   * Sends the next request that brings the service closer to what the user wants. Reports a pause even if the user has
   * continued since, because a segment of live audio can't contain a pause.
   */
  async #sendNextRequest(): Promise<void> {
    const { managed } = this;
    // A request without a response may have been carried out, so read the current state first.
    if (managed.pendingControl || managed.resuming) await refreshSnapshot(managed);
    const isPausedAtService = managed.snapshot?.state === PAUSED;
    const isToResume = isPausedAtService && managed.kept.captureIntent === 'active';
    // Complete a pending RESUME first, because it could arrive after the pause.
    if (managed.resuming || isToResume) await this.#resume();
    else if (!isPausedAtService) await this.#pause();
    else if (this.#unconfirmedIntent) {
      forgetCaptureIntent();
      showServiceReason(managed);
    }
  }

  /** Pauses the recording at the service, and sends it all sound from before the pause. */
  async #pause(): Promise<void> {
    const { managed } = this;
    const request = requestControl(managed, RecordingControlAction.PAUSE).catch((failure) => {
      // The service may have paused the recording already.
      if (!isConflictError(failure) || managed.snapshot?.state !== PAUSED) throw failure;
    });
    const [pause] = await Promise.all([request, untilSoundStored(this.take)]);
    if (!pause || !this.#unconfirmedIntent) return;
    await sendBeforePause(managed);
    await seal(managed, pause);
    const isOver = (snapshot: RealtimeRecordingSnapshot) =>
      snapshot.state === PAUSED || managed.stopping || hasEnded(snapshot);
    await waitForSnapshot(managed, isOver, recordingControlWaitMs, 'pause');
  }

  async #resume(): Promise<void> {
    const { managed } = this;
    await requestResume(managed, currentMediaEndMs);
    // The user may have paused again during the request.
    if (this.#unconfirmedIntent === 'active') {
      forgetCaptureIntent();
      if (this.#isAhead) catchUpWithRecording();
    }
    // The service accepts the next pause only after the recording has resumed.
    const isOpen = () => !managed.resuming || !this.#unconfirmedIntent;
    if (!isOpen()) await waitForSnapshot(managed, isOpen, recordingControlWaitMs, 'resume');
  }

  #handleFailure(failure: unknown): void {
    const { kept, liveOnly, pendingControl } = this.managed;
    const isRefused = isRefusal(failure) && !isConflictError(failure);
    // The service would refuse the same request again, so drop it.
    if (isRefused && pendingControl) dropPendingControl(this.managed, pendingControl);
    if (kept.captureIntent === 'active') {
      if (!isHarmless(failure)) this.#endUntilResumed?.(failure);
      else if (liveOnly) this.#endUntilResumed?.();
      return;
    }
    this.#showFailure(failure);
    // Don't repeat a refused pause now. It is requested again when the user continues the recording.
    if (isRefused) forgetCaptureIntent();
  }

  /**
   * Shows that the pause has failed. Doesn't show a harmless failure of a live-only recording without an audience, and
   * doesn't replace the message about a full device.
   */
  #showFailure(failure: unknown): void {
    const isHidden = this.managed.liveOnly && isHarmless(failure) && !hasAudience();
    if (isHidden || isDeviceFull()) return;
    this.#shownFailure = controlErrorMessage(failure);
    showError(this.#shownFailure);
  }

  #resetFailures(): void {
    this.#failures = 0;
    if (this.#shownFailure) endError(this.#shownFailure);
    this.#shownFailure = undefined;
  }

  /**
   * Waits before the next attempt. Ends early if the user presses a button or returns to the page, or if the network is
   * back.
   */
  async #untilNextAttempt(): Promise<void> {
    this.#failures += 1;
    const waiting = new AbortController();
    const { signal } = waiting;
    const wake = () => waiting.abort();
    const isOver = new Promise((resolve) => signal.addEventListener('abort', resolve));
    this.#wake = wake;
    onFocusOrReconnect(() => navigator.onLine && wake(), signal);
    // Without a network, every attempt would fail, so set no timer.
    const timer = navigator.onLine ? setTimeout(wake, backoffDelay(this.#failures)) : undefined;
    await isOver;
    clearTimeout(timer);
  }
}
