import { createStore } from 'zustand';
import { useAuthStore } from '#features/account/session/authStore.ts';
import { MicrophoneCaptureError } from '#features/broadcast/mediaErrors.ts';
import { keepSources } from '#features/broadcast/publisher/keptSources.ts';
import { watchSleep } from '#base/watchSleep.ts';
import { readConferenceTranslationLanguages } from '#features/conference/translationChoice.ts';
import { closeMicrophoneAhead } from '#features/microphone/devices/openAhead.ts';
import { captureErrorMessage } from '#features/microphone/errorMessage.ts';
import { isGivenUp } from '#features/microphone/sources/failures.ts';
import { showConferenceLoss } from '#features/recorderState/changes.ts';
import {
  completeRetainedBroadcast,
  onBroadcastCompleted,
} from '#features/recorderState/conference/broadcastCompletion.ts';
import { markBroadcastStopped } from '#features/recorderState/conference/broadcastMarkers.ts';
import { clearConferenceRecordingPointer } from '#features/recorderState/conference/recoveryPointer.ts';
import { readConferenceTranscriptionMode } from '#features/recorderState/conference/transcriptionMode.ts';
import { isPaused, isRecording, isRecordingUnderWay } from '#features/recorderState/phase.ts';
import { useRecorderStore } from '#features/recorderState/recorderStore.ts';
import type { ConferenceRecordingTarget } from '#models/conferences/target.ts';
import { t } from '#i18n/texts.ts';
import { errorMessage } from '#transport/failures/errorInfo.ts';
import { isNetworkFailure, isShutOut } from '#transport/failures/errors.ts';
import { finishLeftRecording } from '../finishLeftRecording.ts';
import { beginBroadcast, type StartConsole } from './beginBroadcast.ts';
import { BroadcastOutput } from './broadcastOutput.ts';
import { BroadcastVideo } from './broadcastVideo.ts';
import { changeByOthers } from './changeByOthers.ts';
import type { BroadcastEntry } from './loadEntry.ts';
import { broadcastAfter, isOpened, type OpenedBroadcast } from './openedBroadcast.ts';
import { isSentByThisDevice } from './otherSender.ts';
import { keyOfUnanswered } from './unansweredStart.ts';

/** The state of the broadcast that a console shows. */
export interface BroadcastState {
  /** The broadcast to start, resume or end. Undefined until it has been loaded. */
  target?: ConferenceRecordingTarget;
  /** The error that explains why the session can't be broadcast. */
  refusal?: unknown;
  /** Whether the broadcast is over, at least for this device. The next start then opens a new broadcast. */
  stopped: boolean;
  /** When `stopped` was set. */
  stoppedAtMs?: number;
  /** Set while a broadcast is being started or ended. */
  busy?: 'preparing' | 'completing';
  /** The message of the last start or end that failed. */
  lifecycleError?: string;
  /** The message about a problem with the video. */
  videoArchiveError?: string;
}

const idle: BroadcastState = { stopped: false };

const recorder = () => useRecorderStore.getState();

/** Whether the running recording has an audience. */
const isOnAir = (): boolean => isRecordingUnderWay(recorder()) && !recorder().conferenceLoss;

const signedInUserId = (): number | undefined => useAuthStore.getState().user?.id;

function senderId(): number {
  const userId = signedInUserId();
  if (userId === undefined) throw new Error('Broadcast owner is unavailable');
  return userId;
}

/** Restores the languages and the transcription mode that the organizer has chosen for this session before. */
function readChoices({ conference_id, session_id }: ConferenceRecordingTarget): void {
  const userId = signedInUserId();
  if (userId === undefined) return;
  const session = [userId, conference_id, session_id] as const;
  recorder().setTranscriptOutputLanguages(readConferenceTranslationLanguages(...session));
  recorder().setTranscriptionMode(readConferenceTranscriptionMode(...session));
}

function startFailure(failure: unknown): string | undefined {
  if (isGivenUp(failure)) return undefined;
  if (recorder().conferenceLoss === 'shutOut' && isShutOut(failure))
    return t('conference.manage.notOrganizer');
  if (failure instanceof MicrophoneCaptureError) return t('conference.media.deviceFailed');
  return captureErrorMessage(failure);
}

interface ConsoleParts extends StartConsole {
  onEndFailed: (failure: unknown) => void;
  /**
   * Asks whether to end a broadcast that this page isn't sending. `isOurs` is true if this device has opened the
   * broadcast.
   */
  confirmEnd: (isOurs: boolean) => Promise<boolean>;
}

/**
 * Starts and ends the broadcasts of a session, one step at a time. Reacts to changes of the recorder and of the
 * broadcast.
 */
export class BroadcastSteps {
  readonly store = createStore<BroadcastState>(() => idle);
  readonly #output = new BroadcastOutput(
    new BroadcastVideo((problem) => this.#show({ videoArchiveError: problem && t(problem) })),
  );
  #forgetEnd = () => {};
  /** The id of the broadcast that this device was sending a moment ago, for example before a reload. */
  #interruptedId?: number;
  /** Whether the last start failed because of the network. */
  #isCutOff = false;
  #answeredStopId?: string;

  constructor(private readonly console: ConsoleParts) {}

  #show = (change: Partial<BroadcastState>) =>
    this.store.setState(({ stopped }) =>
      change.stopped && !stopped ? { ...change, stoppedAtMs: Date.now() } : change,
    );

  #showTarget = (
    target: ConferenceRecordingTarget | undefined,
    change: Partial<BroadcastState> = {},
  ): void => {
    // After the organizer has left the console, the next recording is private and must not get this target.
    if (this.#output.isLeft) return;
    this.#show({ target, ...change });
    recorder().setConferenceTarget(target);
    this.#forgetEnd();
    const userId = signedInUserId();
    if (userId === undefined || !isOpened(target)) return;
    // The broadcast may also be ended on another page of the application, or with "Stop" in the dock.
    this.#forgetEnd = onBroadcastCompleted(userId, target, () => this.#show({ stopped: true }));
  };

  async #alone(busy: BroadcastState['busy'], work: () => Promise<void>): Promise<void> {
    this.#show({ busy });
    try {
      await work();
    } finally {
      this.#show({ busy: undefined });
      // `follow` does nothing while a step is running, so look for missed changes now.
      this.follow();
    }
  }

  /** Starts or resumes the broadcast. For a new start, the camera is off until the user turns it on. */
  begin = async (): Promise<void> => {
    if (!isOnAir()) keepSources({ hasCamera: false }, this.store.getState().target?.broadcast_id);
    await this.#goOn();
  };

  #goOn = async (): Promise<void> => {
    const { target, stopped, busy } = this.store.getState();
    if (!target || busy || isOnAir()) return;
    this.#isCutOff = false;
    this.#show({ lifecycleError: undefined, videoArchiveError: undefined });
    await this.#alone('preparing', async () => {
      try {
        await beginBroadcast({ target, stopped }, senderId(), {
          console: this.console,
          output: this.#output,
          showTarget: this.#showTarget,
        });
      } catch (failure) {
        // `explainConnection` replaces network errors, so also check whether the device is offline.
        this.#isCutOff = !navigator.onLine || isNetworkFailure(failure);
        const target = this.store.getState().target!;
        const changed = await changeByOthers(failure, target, signedInUserId());
        const now = { target, lifecycleError: startFailure(failure), ...changed };
        this.#showTarget(now.target, now);
      } finally {
        closeMicrophoneAhead();
      }
    });
  };

  /** Ends the broadcast for everybody. If the broadcast is already over, ends only this device's recording. */
  end = async (): Promise<void> => {
    const { target, stopped: isOver, busy } = this.store.getState();
    const { phase, stopRecording } = recorder();
    const recording = isRecording({ phase });
    if ((isOver && !recording) || busy || phase === 'starting' || phase === 'stopping') return;
    if (isOpened(target)) await this.#alone('completing', () => this.#complete(target));
    // This recording was started on the record page and has no broadcast to end.
    else if (recording) stopRecording();
  };

  async #complete(target: OpenedBroadcast): Promise<void> {
    const { stopped: isOver } = this.store.getState();
    const recording = isRecording(recorder());
    this.console.leaveTranscript();
    this.#show({ lifecycleError: undefined });
    let isRetriedLater = false;
    try {
      const userId = senderId();
      // If the request to end the broadcast fails, the marker makes this device repeat the request.
      isRetriedLater = !isOver && (recording || isSentByThisDevice(userId, target));
      if (isRetriedLater) markBroadcastStopped(userId, target);
      if (recording) recorder().stopRecording('console');
      const outcomes = await Promise.allSettled([
        this.#output.stop(),
        isOver ? undefined : completeRetainedBroadcast(userId, target),
      ]);
      const failed = outcomes.find((outcome) => outcome.status === 'rejected');
      if (failed) throw failed.reason;
      if (!recording) await finishLeftRecording(userId, target);
      clearConferenceRecordingPointer(userId, target);
    } catch (failure) {
      if (isRetriedLater) this.#show({ stopped: true });
      else if (isOver) this.#show({ lifecycleError: errorMessage(failure) });
      else this.console.onEndFailed(failure);
    }
  }

  /** Ends the broadcast. If this page isn't sending, asks first, because the broadcast may be a colleague's. */
  endWhenSure = async (): Promise<void> => {
    const { target, stopped, busy } = this.store.getState();
    const isSentHere = isRecordingUnderWay(recorder());
    if (isSentHere || !isOpened(target) || stopped || busy) return this.end();
    // Keep `busy` set while the dialog is open. Otherwise, an interrupted broadcast could reconnect.
    await this.#alone('completing', async () => {
      const isSure = await this.console.confirmEnd(isSentByThisDevice(senderId(), target));
      if (isSure) await this.#complete(target);
    });
  };

  /**
   * Marks the broadcast as over after this device has lost its audience. The recording goes on if there is still sound
   * to record.
   */
  #leaveAudience(): void {
    this.#show({ stopped: true });
    if (!this.#output.leaveAudience()) void this.end();
  }

  /** Stops sending after the recording was ended outside the console. */
  #endOutput = () =>
    this.#alone('preparing', async () => {
      try {
        await this.#output.stop();
      } catch (failure) {
        this.#show({ lifecycleError: errorMessage(failure) });
      }
    });

  #comeBack = (broadcast: OpenedBroadcast) =>
    this.#alone('preparing', async () => {
      this.#show({ lifecycleError: undefined });
      try {
        await this.#output.comeBack(broadcast);
      } catch (failure) {
        this.#show({ lifecycleError: startFailure(failure) });
      }
    });

  /** Ends or resumes the broadcast if a change of the recorder requires it. */
  follow = (): void => {
    const { phase, conferenceTarget, conferenceLoss } = recorder();
    const recording = isRecording({ phase });
    const { authoritativeStopRequestId: stopId } = recorder();
    const { target, stopped, busy } = this.store.getState();
    if (!stopId) this.#answeredStopId = undefined;
    if (busy || phase === 'starting' || phase === 'stopping' || this.#output.isLeft) return;
    if (stopId && stopId !== this.#answeredStopId && isOpened(target) && !stopped) {
      this.#answeredStopId = stopId;
      void this.end();
    } else if (this.#output.isSending && !recording) {
      void this.#endOutput();
    } else if (isOpened(target) && !stopped && this.#output.publisher) {
      const wasInterrupted = this.#interruptedId === target.broadcast_id;
      this.#interruptedId = undefined;
      // A recording that was started elsewhere isn't part of this broadcast, so it stays private.
      const isOurs = conferenceTarget?.broadcast_id === target.broadcast_id;
      if (recording && isOurs && conferenceLoss) this.#leaveAudience();
      else if (isOurs && !this.#output.isSending && this.#output.mayComeBack)
        void this.#comeBack(target);
      else if (!recording && wasInterrupted) void this.#goOn();
    }
  };

  /** Whether the audience would lose the broadcast if this page closed. */
  isSending = (): boolean => this.#output.isSending;

  /**
   * Whether the console may show changes by other organizers. False while this device is recording, starting or ending
   * a broadcast.
   */
  isIdle = (): boolean => {
    const { target, stopped, busy } = this.store.getState();
    if (busy || isRecordingUnderWay(recorder())) return false;
    return !target || !keyOfUnanswered(stopped ? broadcastAfter(target) : target);
  };

  /** Shows the broadcast that was loaded for this console, or the reason why there is none. */
  showEntry(entry?: BroadcastEntry, refusal?: unknown): void {
    this.#interruptedId = entry?.goesOn ? entry.target.broadcast_id : undefined;
    // Ignore a stop request that came before this broadcast was loaded.
    this.#answeredStopId = recorder().authoritativeStopRequestId;
    const target = entry?.target;
    if (target) readChoices(target);
    // A recording that has lost its audience is private, so its broadcast counts as over.
    const stopped = isRecordingUnderWay(recorder()) && recorder().conferenceLoss !== undefined;
    this.#showTarget(target, { stopped, refusal, lifecycleError: undefined });
  }

  /**
   * Updates an idle console with changes by other organizers. A broadcast that has ended stays visible until the next
   * one starts.
   */
  updateEntry(entry: BroadcastEntry): void {
    if (this.#isCutOff) {
      // The service answers again, so remove the errors of the failed start.
      recorder().clearError();
      this.#show({ lifecycleError: undefined });
      if (entry.goesOn) return this.showEntry(entry);
    }
    const { new_broadcast, ...next } = entry.target;
    const { target } = this.store.getState();
    // While the session could not be broadcast, the chosen languages and transcription mode were reset, so restore
    // them.
    if (!target) readChoices(next);
    const isOver = isOpened(target) && new_broadcast === true;
    // The device that took over the broadcast has ended it, so the session is off the air.
    if (isOver && recorder().conferenceLoss === 'takenOver') showConferenceLoss('offAir');
    const last = {
      broadcast_id: target?.broadcast_id,
      broadcast_sequence: next.broadcast_sequence! - 1,
    };
    const shown = isOver ? { ...next, ...last } : { ...next, new_broadcast };
    this.#showTarget(shown, { stopped: isOver });
  }

  /** Reconnects to the audience after the connection was lost. */
  sendAgain = async (): Promise<void> => {
    const { target, busy } = this.store.getState();
    if (isOpened(target) && this.#output.isSending && !busy) await this.#comeBack(target);
  };

  /** Sets the publisher panel, which sends the picture, when it appears on the page. */
  connectPublisher = (publisher: BroadcastOutput['publisher']): void => {
    this.#output.publisher = publisher;
  };

  /** Follows the recorder while the console is open. Returns a function that ends this when the organizer leaves. */
  open(): () => void {
    this.#output.enter();
    // The recorder doesn't detect that the device sleeps during a pause, so the console watches for sleep, too.
    const stopWatching = watchSleep(() => {
      if (isPaused(recorder())) this.#output.rest();
    });
    const unfollow = useRecorderStore.subscribe((now, before) => {
      if (isPaused(now) !== isPaused(before)) this.#output.followPause(now);
      this.follow();
    });
    return () => {
      stopWatching();
      unfollow();
      this.#forgetEnd();
      this.#output.leave();
    };
  }
}
