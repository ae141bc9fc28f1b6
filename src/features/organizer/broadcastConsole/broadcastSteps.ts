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
import { changeByOthers } from './changeByOthers.ts';
import type { BroadcastEntry } from './loadEntry.ts';
import { broadcastAfter, isOpened, type OpenedBroadcast } from './openedBroadcast.ts';
import { isSentByThisDevice } from './otherSender.ts';
import { keyOfUnanswered } from './unansweredStart.ts';

/** How far a console is with the broadcast of its session. */
export interface BroadcastState {
  /** Absent until it is known what is to be broadcast. */
  target?: ConferenceRecordingTarget;
  /** Why there is nothing to broadcast. */
  refusal?: unknown;
  /** It is over, for this device at least, and the next start makes another one. */
  stopped: boolean;
  /** When `stopped` was set. */
  stoppedAtMs?: number;
  /** What this console does right now. */
  busy?: 'preparing' | 'completing';
  /** Why the last start or end has failed. */
  lifecycleError?: string;
  /** What is wrong with the video. */
  videoArchiveError?: string;
}

const idle: BroadcastState = { stopped: false };

const recorder = () => useRecorderStore.getState();

/** Whoever has lost their audience may go live again while they record. */
const isOnAir = (): boolean => isRecordingUnderWay(recorder()) && !recorder().conferenceLoss;

const signedInUserId = (): number | undefined => useAuthStore.getState().user?.id;

function senderId(): number {
  const userId = signedInUserId();
  if (userId === undefined) throw new Error('Broadcast owner is unavailable');
  return userId;
}

/** What the organizer has chosen for the session before. */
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
  /** Nothing is sent from here. Answers whether the broadcast is to end all the same. */
  confirmEnd: (isOurs: boolean) => Promise<boolean>;
}

/** Begins and ends the broadcasts of a session, one thing at a time, and answers what happens to them meanwhile. */
export class BroadcastSteps {
  readonly store = createStore<BroadcastState>(() => idle);
  readonly #output = new BroadcastOutput((problem) =>
    this.#show({ videoArchiveError: problem && t(problem) }),
  );
  #forgetEnd = () => {};
  /** What this device was sending until a moment ago. */
  #interruptedId?: number;
  /** The last start has found no network. */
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
    // What is recorded next is for no audience.
    if (this.#output.isLeft) return;
    this.#show({ target, ...change });
    recorder().setConferenceTarget(target);
    this.#forgetEnd();
    const userId = signedInUserId();
    if (userId === undefined || !isOpened(target)) return;
    // Its end may be asked for here, on another page of the application, or by a press on "Stop" in the dock.
    this.#forgetEnd = onBroadcastCompleted(userId, target, () => this.#show({ stopped: true }));
  };

  async #alone(busy: BroadcastState['busy'], work: () => Promise<void>): Promise<void> {
    this.#show({ busy });
    try {
      await work();
    } finally {
      this.#show({ busy: undefined });
      // Nobody tells again of what has happened meanwhile.
      this.follow();
    }
  }

  /** Begins the broadcast, or goes on with it. The camera was turned on for what is over. */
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
        // The way to the audience fails in words of its own.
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

  /** Ends the broadcast for everybody, or only here what is left of one that is over. */
  end = async (): Promise<void> => {
    const { target, stopped: isOver, busy } = this.store.getState();
    const { phase, stopRecording } = recorder();
    const recording = isRecording({ phase });
    if ((isOver && !recording) || busy || phase === 'starting' || phase === 'stopping') return;
    if (isOpened(target)) await this.#alone('completing', () => this.#complete(target));
    // One that was begun on the recording home, and that no audience has found yet.
    else if (recording) stopRecording();
  };

  async #complete(target: OpenedBroadcast): Promise<void> {
    const { stopped: isOver } = this.store.getState();
    const recording = isRecording(recorder());
    this.console.leaveTranscript();
    this.#show({ lifecycleError: undefined });
    let isToldLater = false;
    try {
      const userId = senderId();
      // Should the service not hear of it now, it is told again, also by the next page. That of another device may go on.
      isToldLater = !isOver && (recording || isSentByThisDevice(userId, target));
      if (isToldLater) markBroadcastStopped(userId, target);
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
      if (isToldLater) this.#show({ stopped: true });
      else if (isOver) this.#show({ lifecycleError: errorMessage(failure) });
      else this.console.onEndFailed(failure);
    }
  }

  /** What the organizer asks for. Who sends the broadcast ends it at once; all others might end somebody else's talk. */
  endWhenSure = async (): Promise<void> => {
    const { target, stopped, busy } = this.store.getState();
    const isSentHere = isRecordingUnderWay(recorder());
    if (isSentHere || !isOpened(target) || stopped || busy) return this.end();
    // The question is part of the end, so that the broadcast doesn't reconnect while it is open.
    await this.#alone('completing', async () => {
      const isSure = await this.console.confirmEnd(isSentByThisDevice(senderId(), target));
      if (isSure) await this.#complete(target);
    });
  };

  /** Nobody is there any more who follows what this device sends. Its recording goes on where it hears somebody. */
  #leaveAudience(): void {
    this.#show({ stopped: true });
    if (!this.#output.leaveAudience()) void this.end();
  }

  /** The recording has ended without the console. */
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

  /** Does what the recorder, or an earlier page, has left to do. Asked whenever one of them has changed. */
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
      // Nobody but its user hears a recording that has begun elsewhere.
      const isOurs = conferenceTarget?.broadcast_id === target.broadcast_id;
      if (recording && isOurs && conferenceLoss) this.#leaveAudience();
      else if (isOurs && !this.#output.isSending && this.#output.mayComeBack)
        void this.#comeBack(target);
      else if (!recording && wasInterrupted) void this.#goOn();
    }
  };

  /** Whether the audience would lose the broadcast with this page. */
  isSending = (): boolean => this.#output.isSending;

  /** Whether others may change what there is to do: nothing is sent from here, and nothing begins or ends. */
  isIdle = (): boolean => {
    const { target, stopped, busy } = this.store.getState();
    if (busy || isRecordingUnderWay(recorder())) return false;
    return !target || !keyOfUnanswered(stopped ? broadcastAfter(target) : target);
  };

  /** The console has found out what is to be broadcast, or why nothing is. */
  take(entry?: BroadcastEntry, refusal?: unknown): void {
    this.#interruptedId = entry?.goesOn ? entry.target.broadcast_id : undefined;
    // That was another recording, or the entry knows of it.
    this.#answeredStopId = recorder().authoritativeStopRequestId;
    const target = entry?.target;
    if (target) readChoices(target);
    // What is recorded of one that is over belongs to its user alone.
    const stopped = isRecordingUnderWay(recorder()) && recorder().conferenceLoss !== undefined;
    this.#showTarget(target, { stopped, refusal, lifecycleError: undefined });
  }

  /** What is to be broadcast by now. One that is over stays the last one until another begins. */
  renew(entry: BroadcastEntry): void {
    if (this.#isCutOff) {
      // The service answers again.
      recorder().clearError();
      this.#show({ lifecycleError: undefined });
      if (entry.goesOn) return this.take(entry);
    }
    const { new_broadcast, ...next } = entry.target;
    const { target } = this.store.getState();
    // They were forgotten while it could not be broadcast.
    if (!target) readChoices(next);
    const isOver = isOpened(target) && new_broadcast === true;
    // Whoever had taken over has ended it, too.
    if (isOver && recorder().conferenceLoss === 'takenOver') showConferenceLoss('offAir');
    const last = {
      broadcast_id: target?.broadcast_id,
      broadcast_sequence: next.broadcast_sequence! - 1,
    };
    const shown = isOver ? { ...next, ...last } : { ...next, new_broadcast };
    this.#showTarget(shown, { stopped: isOver });
  }

  /** The way to the audience was lost for good, while the recording goes on. */
  sendAgain = async (): Promise<void> => {
    const { target, busy } = this.store.getState();
    if (isOpened(target) && this.#output.isSending && !busy) await this.#comeBack(target);
  };

  /** The panel that sends the picture, once it is on the page. */
  connectPublisher = (publisher: BroadcastOutput['publisher']): void => {
    this.#output.publisher = publisher;
  };

  /** Returns what ends it, with the page. */
  open(): () => void {
    this.#output.enter();
    // The recorder notices it itself, but not in a pause. By now, somebody may have gone on.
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
