import { abortableDelay } from '#base/abortable.ts';
import { createSerialQueue } from '#base/createSerialQueue.ts';
import { hearAlone } from '#base/hearAlone.ts';
import { isStillWanted } from '#base/isStillWanted.ts';
import type { ManagedRecording } from '#features/continuity/managedRecording.ts';
import type { CaptureRecorder, RecordingSource } from '#features/microphone/captureShapes.ts';
import { stopStreamTracks } from '#features/microphone/devices/devices.ts';
import type { StartRequest } from '#features/recorderState/actions.ts';
import { showPhase } from '#features/recorderState/changes.ts';
import { RecordingClock } from '#features/recorderState/clock.ts';
import {
  type CurrentTake,
  currentTake,
  type IsCurrent,
  setCurrentTake,
  type SessionOptions,
  type TakeSound,
} from '#features/recorderState/currentTake.ts';
import type { RecorderState, TakePhase } from '#features/recorderState/state.ts';
import { t } from '#i18n/texts.ts';
import type { ConferenceRecordingTarget } from '#models/conferences/target.ts';
import type { RecordingIdentity } from '#models/moments/recordingIdentity.ts';
import { reportUnexpectedError } from '#transport/telemetry/reportUnexpectedError.ts';
import type { CaptureReport } from '../control/captureReport.ts';
import { applyRecordingKeepAlive } from '../lifecycle/keepAlive.ts';
import type { LocalCopies } from './localCopies.ts';
import { StartStages } from './startStages.ts';

export interface TakeRequest extends StartRequest {
  readonly askedAt: number;
  readonly source: RecordingSource;
  readonly mimeType: string;
  /** The user who has started the recording, even if somebody else is signed in when it ends. Undefined for a guest. */
  readonly ownerId?: number;
  readonly conferenceTarget?: ConferenceRecordingTarget;
}

/** An attempt to continue a paused recording, from the press on "Continue" until sound is recorded. */
export interface ResumeAttempt {
  /** When the user pressed "Continue", in milliseconds since the epoch. */
  readonly since: number;
}

/** State that pausing, resuming and stopping share. */
interface PauseAndStop {
  /** When the last pause began, in milliseconds since the epoch. */
  pausedAt?: number;
  /**
   * Resolves when the live audio before a pause has been captured and, in a managed recording, stored on this device.
   * The value says whether all of it was captured.
   */
  captureFlush?: Promise<unknown>;
  /** Set while the recording is about to continue. Another pause removes it. */
  resumeAttempt?: ResumeAttempt;
  readonly resumeAttempts: ReturnType<typeof createSerialQueue>;
  /** Resolves after a stop, when the last live audio has been sent or stored, or after a timeout. */
  stopDrain?: Promise<unknown>;
}

const nextPhases: Record<TakePhase, TakePhase[]> = {
  starting: ['recording', 'ended'],
  recording: ['paused', 'stopping', 'ended'],
  paused: ['recording', 'paused', 'stopping', 'ended'],
  stopping: ['saving', 'ended'],
  saving: ['ended'],
  ended: [],
};

/**
 * A recording, from the press on "Record" until its sound is stored safely. Each step of the recording adds its results
 * to this object and passes it on.
 */
export class Take implements CurrentTake {
  phase: TakePhase = 'starting';
  readonly stages = new StartStages();
  readonly clock = new RecordingClock();
  options: SessionOptions = { summaryDetailLevel: 'standard', canTranslateTranscript: false };
  readonly control: PauseAndStop = { resumeAttempts: createSerialQueue() };
  /** The managed recording. Undefined before the live transcription session is open, and without live transcription. */
  managed?: ManagedRecording;
  /** Set when a managed recording has begun. */
  report?: CaptureReport;
  sound?: TakeSound;
  encoder?: CaptureRecorder;
  copies?: LocalCopies;
  identity?: RecordingIdentity;
  startedAt?: Date;
  /**
   * Stops the recording and stores it on this device when the user signs out. Undefined unless the encoder is running.
   */
  preserveOnSignOut?: () => Promise<void>;

  /** Returns whether this is still the current take, and the same user is signed in. */
  readonly isCurrent: IsCurrent;
  /** Set when the start is cancelled. The next step then ends it. */
  isCancelled = false;
  readonly #ending = new AbortController();
  readonly #inputsController = new AbortController();

  constructor(readonly request: TakeRequest) {
    this.isCurrent = setCurrentTake(this);
  }

  /** Returns a signal that is aborted when the start is cancelled with a reason, or when the user signs out. */
  get signal(): AbortSignal {
    return this.#ending.signal;
  }

  /** Returns a signal that is aborted when the inputs are closed. */
  get inputsSignal(): AbortSignal {
    return this.#inputsController.signal;
  }

  /** Whether the recording is running or paused. */
  get isRunning(): boolean {
    return this.isCurrent() && (this.phase === 'recording' || this.phase === 'paused');
  }

  /** Whether the recording still needs its inputs. After its end, the loss of an input does no harm. */
  get needsInputs(): boolean {
    return this.isRunning || (this.phase === 'starting' && this.isCurrent());
  }

  /**
   * Changes the phase of the take, and shows it on every page. `shown` is other state of the recorder that changes at
   * the same time.
   */
  enter(phase: TakePhase, shown?: Partial<RecorderState>): void {
    // An unexpected change is only reported. An exception here would end the recording.
    if (!nextPhases[this.phase].includes(phase))
      reportUnexpectedError(new Error(`Recording went from "${this.phase}" to "${phase}"`));
    this.phase = phase;
    const { source, programStream } = this.request;
    // The microphone would record media that play in this window, so pause them.
    if (phase === 'recording' && source === 'microphone' && !programStream) hearAlone();
    if (this.isCurrent()) showPhase(phase, shown);
  }

  /** Throws if the start was cancelled. Called after each `await` of a start. */
  assertGoesOn = (): void => {
    // The device may have slept since the click, or the user may have allowed the microphone only hours later. If sound is
    // already being recorded, the recording must not be cancelled.
    if (this.phase === 'starting' && !isStillWanted('continue', this.request.askedAt))
      this.cancelStart(new Error(t('errors.askedLongAgo')));
    this.signal.throwIfAborted();
    if (this.isCancelled || !this.isCurrent())
      throw new DOMException('Recording preparation superseded', 'AbortError');
  };

  cancelStart(reason?: Error): void {
    this.isCancelled = true;
    if (reason) this.#ending.abort(reason);
  }

  /** Cancels everything that still waits for this recording. */
  cancelAfterSignOut(): void {
    this.cancelStart(new DOMException('Session ended', 'AbortError'));
  }

  mediaEndMs(): number {
    const { phone } = this.sound ?? {};
    if (phone) return Math.round(this.clock.offsetMs + phone.deliveredMs);
    return Math.round(this.copies?.pieces?.mediaTimeMs() ?? this.clock.recordedMs);
  }

  assignMoment(momentId: number): void {
    this.copies?.assignMoment(momentId);
  }

  /** Lets the copies on this device measure time by themselves, because live transcription has ended. */
  detachFromRealtimeClock(): void {
    this.copies?.pieces?.detachFromRealtimeClock();
  }

  /** Waits for sound that was delayed by mixing or by the system, and then runs a step. */
  afterLateSound(step: () => Promise<unknown>): Promise<unknown> {
    const { encoder, sound, request } = this;
    const { mixingMs = 0 } = sound?.inputs ?? {};
    const behindMs = (sound?.inputs.behindMs?.() ?? 0) + (request.programBehindMs ?? 0);
    if (encoder?.state !== 'recording' || mixingMs + behindMs === 0) return step();
    // The page may be closed before the step runs, so store the earlier sound now.
    encoder.requestData?.();
    const waitForRest = async () => {
      await abortableDelay(mixingMs);
      if (behindMs === 0 || !this.isCurrent()) return;
      // Close the microphone, because only the delayed system audio is still missing.
      sound?.inputs.releaseMicrophone?.();
      await abortableDelay(behindMs);
    };
    return waitForRest().then(() => (this.isCurrent() ? step() : undefined));
  }

  /** After a sign-out, waits until the encoder has received the last sound, runs the step and closes the inputs. */
  afterLastSound(step: () => void): void {
    const { inputs } = this.sound ?? {};
    if (this.encoder?.state !== 'recording' || !inputs?.mixingMs) return step();
    // Remove `sound` now. Otherwise `closeInputs` would close the inputs before the encoder has received the last sound.
    this.sound = undefined;
    setTimeout(() => {
      step();
      inputs.cleanup();
    }, inputs.mixingMs);
  }

  /** Closes the microphone and all other inputs. */
  closeInputs(): void {
    this.#inputsController.abort();
    const { sound } = this;
    this.sound = undefined;
    sound?.inputs.cleanup();
    // The sound of a conference belongs to the caller, so don't stop its stream.
    if (sound && sound.stream === sound.inputs.stream) stopStreamTracks(sound.stream);
    applyRecordingKeepAlive();
  }
}

/** A take whose encoder and copies are ready. */
export type PreparedTake = Take &
  Required<Pick<Take, 'encoder' | 'copies' | 'identity' | 'startedAt'>>;

/** Returns the take of this page with all its fields. `currentTake` gives only those that other features use. */
export function runningTake(): Take | undefined {
  const take = currentTake();
  return take instanceof Take ? take : undefined;
}
