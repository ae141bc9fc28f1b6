import { hearAlone } from '#base/hearAlone.ts';
import type { CaptureRecorder, RecordingSource } from '#features/microphone/captureShapes.ts';
import { stopStreamTracks } from '#features/microphone/devices/devices.ts';
import { showPhase } from '#features/recorderState/changes.ts';
import { RecordingClock } from '#features/recorderState/clock.ts';
import {
  type CurrentTake,
  currentTake,
  type IsCurrent,
  leaveFormerRecording,
  type SessionOptions,
  type TakeSound,
} from '#features/recorderState/currentTake.ts';
import type { RecorderState, TakePhase } from '#features/recorderState/state.ts';
import type { StartRequest } from '#features/recorderState/actions.ts';
import { isStillWanted } from '#base/isStillWanted.ts';
import { t } from '#i18n/texts.ts';
import { abortableDelay } from '#base/abortable.ts';
import { createSerialQueue } from '#base/createSerialQueue.ts';
import type { ConferenceRecordingTarget } from '#models/conferences/target.ts';
import type { RecordingIdentity } from '#models/moments/recordingIdentity.ts';
import { reportUnexpectedError } from '#transport/telemetry/reportUnexpectedError.ts';
import { applyRecordingKeepAlive } from '../lifecycle/keepAlive.ts';
import type { LocalCopies } from './localCopies.ts';
import { StartStages } from './startStages.ts';

export interface TakeRequest extends StartRequest {
  readonly askedAt: number;
  readonly source: RecordingSource;
  readonly mimeType: string;
  /** Whose recording it is, whoever is signed in when it ends. Absent for a guest. */
  readonly ownerId?: number;
  readonly conferenceTarget?: ConferenceRecordingTarget;
}

/** Somebody has pressed "Continue", and nothing is recorded yet. */
export interface Opening {
  /** On the clock of the device, in milliseconds. */
  readonly since: number;
}

/** What a pause, its end and a stop wait for of each other. */
interface PauseAndStop {
  /** The last sound before a pause on its way into the live transcript; tells whether all of it was caught. */
  captureFlush?: Promise<unknown>;
  /** A pause ends it. */
  opening?: Opening;
  readonly openings: ReturnType<typeof createSerialQueue>;
  /** Ends the wait for the service to let the recording go on, with its refusal if there is one. */
  answer?: (refusal?: unknown) => void;
  /** Ends the wait before the service is told once more what its user wants. */
  wake?: () => void;
  /** How often it could not be told, and what the user reads of that. */
  failures: number;
  failure?: string;
  /** The last frames on their way out after a stop. */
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
 * One recording, from the press on "Record" until its sound is safe. Its steps hand it on, each with what it has added,
 * and whatever happens to the recording meanwhile happens to this object.
 */
export class Take implements CurrentTake {
  phase: TakePhase = 'starting';
  readonly stages = new StartStages();
  readonly clock = new RecordingClock();
  options: SessionOptions = { summaryDetailLevel: 'standard', canTranslateTranscript: false };
  readonly control: PauseAndStop = { openings: createSerialQueue(), failures: 0 };
  sound?: TakeSound;
  /** Writes the recording's file. */
  encoder?: CaptureRecorder;
  copies?: LocalCopies;
  identity?: RecordingIdentity;
  startedAt?: Date;
  /** Stops everything and keeps what was recorded, for when its user signs out. Absent unless the recorder runs. */
  preserveOnSignOut?: () => Promise<void>;

  /** Whether this is still the last recording of the page, for the same user. */
  readonly isCurrent: IsCurrent;
  /** Somebody wants the start to end without a word. */
  isLeft = false;
  readonly #ending = new AbortController();
  readonly #hearing = new AbortController();

  constructor(readonly request: TakeRequest) {
    this.isCurrent = leaveFormerRecording(this);
  }

  /** Fires when the start is ended with a reason, or the user has gone. */
  get signal(): AbortSignal {
    return this.#ending.signal;
  }

  /** Fires when the inputs are let go of. */
  get hearing(): AbortSignal {
    return this.#hearing.signal;
  }

  /** While paused, too. */
  get isRunning(): boolean {
    return this.isCurrent() && (this.phase === 'recording' || this.phase === 'paused');
  }

  /** From the press on "Record" until somebody ends it. What its inputs do afterwards costs nothing that was said. */
  get isListening(): boolean {
    return this.isRunning || (this.phase === 'starting' && this.isCurrent());
  }

  /** The one way in which a recording comes further. `shown`: what else everybody sees of it from then on. */
  enter(phase: TakePhase, shown?: Partial<RecorderState>): void {
    // No recording may end over it.
    if (!nextPhases[this.phase].includes(phase))
      reportUnexpectedError(new Error(`Recording went from "${this.phase}" to "${phase}"`));
    this.phase = phase;
    const { source, programStream } = this.request;
    // Its microphone would hear what plays in this window.
    if (phase === 'recording' && source === 'microphone' && !programStream) hearAlone();
    if (this.isCurrent()) showPhase(phase, shown);
  }

  /** Asked after everything that a start has waited for. */
  assertGoesOn = (): void => {
    // A device may have slept meanwhile, or its user allowed the microphone hours later.
    if (!isStillWanted('goOn', this.request.askedAt))
      this.leaveStart(new Error(t('errors.askedLongAgo')));
    this.signal.throwIfAborted();
    if (this.isLeft || !this.isCurrent())
      throw new DOMException('Recording preparation superseded', 'AbortError');
  };

  leaveStart(reason?: Error): void {
    this.isLeft = true;
    if (reason) this.#ending.abort(reason);
  }

  /** The user has gone: nothing waits for the recording any more, and nobody sends it. */
  leave(): void {
    this.leaveStart(new DOMException('Session ended', 'AbortError'));
  }

  mediaEndMs(): number {
    const { phone } = this.sound ?? {};
    if (phone) return Math.round(this.clock.offsetMs + phone.deliveredMs);
    return Math.round(this.copies?.mediaTimeMs() ?? this.clock.recordedMs);
  }

  belongsTo(momentId: number): void {
    this.copies?.belongsTo(momentId);
  }

  countAlone(): void {
    this.copies?.countAlone();
  }

  /**
   * Sound reaches the recording a little late, and that of the device later than that of the microphone. Takes a step once
   * all that was heard until now is in it.
   */
  afterLateSound(step: () => Promise<unknown>): Promise<unknown> {
    const { encoder, sound, request } = this;
    const { mixingMs = 0 } = sound?.inputs ?? {};
    const behindMs = (sound?.inputs.behindMs?.() ?? 0) + (request.programBehindMs ?? 0);
    if (encoder?.state !== 'recording' || mixingMs + behindMs === 0) return step();
    // The page may be gone before the step.
    encoder.requestData?.();
    const hearRest = async () => {
      await abortableDelay(mixingMs);
      if (behindMs === 0 || !this.isCurrent()) return;
      sound?.inputs.releaseMicrophone?.();
      await abortableDelay(behindMs);
    };
    return hearRest().then(() => (this.isCurrent() ? step() : undefined));
  }

  /**
   * Its user has gone, and nobody else may wait for the recording or let go of its inputs: takes the last step once all
   * that was said until now is in it, and closes them.
   */
  afterLastSound(step: () => void): void {
    const { inputs } = this.sound ?? {};
    if (this.encoder?.state !== 'recording' || !inputs?.mixingMs) return step();
    this.sound = undefined;
    setTimeout(() => {
      step();
      inputs.cleanup();
    }, inputs.mixingMs);
  }

  /** Lets go of the microphone, and of all else that is recorded. */
  release(): void {
    this.#hearing.abort();
    const { sound } = this;
    this.sound = undefined;
    sound?.inputs.cleanup();
    // What came from outside is not ours to stop.
    if (sound && sound.stream === sound.inputs.stream) stopStreamTracks(sound.stream);
    applyRecordingKeepAlive();
  }
}

/** A recording for which there is something to record. */
export type PreparedTake = Take &
  Required<Pick<Take, 'encoder' | 'copies' | 'identity' | 'startedAt'>>;

/** The recording of this page, with all that its own steps know of it. */
export function runningTake(): Take | undefined {
  const take = currentTake();
  return take instanceof Take ? take : undefined;
}
