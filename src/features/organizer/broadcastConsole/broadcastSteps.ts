import { createStore } from 'zustand';
import { holdLock } from '#base/locks.ts';
import { useAuthStore } from '#features/account/session/authStore.ts';
import { MicrophoneCaptureError } from '#features/broadcast/mediaErrors.ts';
import { readConferenceTranslationLanguages } from '#features/conference/translationChoice.ts';
import { closeMicrophoneAhead, expectMicrophone } from '#features/microphone/devices/openAhead.ts';
import { captureErrorMessage } from '#features/microphone/errorMessage.ts';
import { isGivenUp } from '#features/microphone/sources/failures.ts';
import { forgetAssociation } from '#features/continuity/opening/associations.ts';
import { isBroadcastRecorded } from '#features/continuity/opening/recordedElsewhere.ts';
import { completeRetainedBroadcast } from '#features/recorder/conference/broadcastCompletion.ts';
import {
  type BroadcastIds,
  isBroadcastEnded,
  markBroadcastEnded,
  markBroadcastStopped,
  removeStopMarker,
} from '#features/recorder/conference/broadcastMarkers.ts';
import {
  clearConferenceRecordingPointer,
  saveConferenceRecordingPointer,
} from '#features/recorder/conference/recoveryPointer.ts';
import { readConferenceTranscriptionMode } from '#features/recorder/conference/transcriptionMode.ts';
import { isRecordingUnderWay } from '#features/recorder/recorderActivity.ts';
import { useRecorderStore } from '#features/recorder/recorderStore.ts';
import { beginNewBroadcast } from '#features/recording/beginNewBroadcast.ts';
import type { ConferenceRecordingTarget } from '#models/conferences/target.ts';
import type { TextKey } from '#i18n/keys.ts';
import { t } from '#i18n/texts.ts';
import { errorMessage } from '#transport/failures/errorInfo.ts';
import { isRefusal } from '#transport/failures/errors.ts';
import { finishLeftRecording } from '../finishLeftRecording.ts';
import { changeByOthers } from './changeByOthers.ts';
import type { BroadcastEntry } from './loadEntry.ts';
import { openBroadcast } from './openBroadcast.ts';
import { findOtherSender, isSentByThisDevice } from './otherSender.ts';
import { BroadcastOutput } from './broadcastOutput.ts';
import { keyOfUnanswered, startLock } from './unansweredStart.ts';
import type { BroadcastLoss } from '#features/recorder/conference/watchBroadcastEnd.ts';
import { withdrawBroadcast } from './withdrawBroadcast.ts';

/** How far a console is with the broadcast of its session. */
export interface BroadcastState {
  /** Absent until it is known what is to be broadcast. */
  target?: ConferenceRecordingTarget;
  /** It is over, and the next start makes another one. */
  stopped: boolean;
  /** Why this device no longer sends it. What is recorded here goes on. */
  loss?: BroadcastLoss;
  /** Somebody else has ended it, and with it what was recorded here. */
  isEndedElsewhere: boolean;
  preparing: boolean;
  completing: boolean;
  /** Why the last start or end has failed. */
  lifecycleError?: string;
  /** What is wrong with the video. */
  videoArchiveError?: string;
}

const idle: BroadcastState = {
  stopped: false,
  isEndedElsewhere: false,
  preparing: false,
  completing: false,
};

type Broadcast = ConferenceRecordingTarget & BroadcastIds;

export const isOpened = (target?: ConferenceRecordingTarget): target is Broadcast =>
  target?.broadcast_id !== undefined;

const nextBroadcast = ({
  broadcast_id: _ended,
  ...target
}: ConferenceRecordingTarget): ConferenceRecordingTarget => ({
  ...target,
  broadcast_sequence: (target.broadcast_sequence ?? 0) + 1,
  new_broadcast: true,
});

const recorder = () => useRecorderStore.getState();

const signedInUserId = (): number | undefined => useAuthStore.getState().user?.id;

/** What the organizer has chosen for the session before. */
function readChoices({ conference_id, session_id }: ConferenceRecordingTarget): void {
  const userId = signedInUserId();
  if (userId === undefined) return;
  const session = [userId, conference_id, session_id] as const;
  recorder().setTranscriptOutputLanguages(readConferenceTranslationLanguages(...session));
  recorder().setTranscriptionMode(readConferenceTranscriptionMode(...session));
}

interface ConsoleParts {
  /** Reading along with another device ends once this one has something to do. */
  leaveTranscript: () => void;
  onEndFailed: (failure: unknown) => void;
  /** Another device sends the session since then. Answers whether this one is to do so in its place. */
  confirmTakeOver: (since: string) => Promise<boolean>;
  /** Nothing is sent from here. Answers whether the broadcast is to end all the same. */
  confirmEnd: (isOurs: boolean) => Promise<boolean>;
}

/** Begins and ends the broadcasts of a session, one thing at a time, and answers what happens to them meanwhile. */
export function broadcastSteps({
  leaveTranscript,
  onEndFailed,
  confirmTakeOver,
  confirmEnd,
}: ConsoleParts) {
  const store = createStore<BroadcastState>(() => idle);
  const show = (change: Partial<BroadcastState>) => store.setState(change);
  const showVideoFailure = (key: TextKey) => show({ videoArchiveError: t(key) });
  const programme = new BroadcastOutput(showVideoFailure);
  let isBusy = false;
  /** What this device was recording when the page was left. */
  let interruptedId: number | undefined;
  let answeredStopId: string | undefined;

  async function alone(step: 'preparing' | 'completing', work: () => Promise<void>): Promise<void> {
    isBusy = true;
    show({ [step]: true });
    try {
      await work();
    } finally {
      isBusy = false;
      show({ [step]: false });
      // Nobody tells again of what has happened meanwhile.
      follow();
    }
  }

  /** What is to be begun, or gone on with. Nothing if the organizer leaves that to another device, which does it now. */
  async function choose(userId?: number): Promise<ConferenceRecordingTarget | undefined> {
    const { target, stopped } = store.getState();
    const wanted = stopped ? nextBroadcast(target!) : target!;
    // What was opened without an answer would be taken for that of another device.
    if (userId === undefined || keyOfUnanswered(wanted)) return wanted;
    const other = await findOtherSender(userId, wanted);
    if (!other) return wanted;
    const { broadcast, number: broadcast_sequence } = other;
    if (!(await confirmTakeOver(broadcast.started_at))) return undefined;
    const theirs = { ...wanted, broadcast_id: broadcast.broadcast_id, broadcast_sequence };
    // Whoever cannot hear the talk, or not reach the service, leaves it to the other device.
    await expectMicrophone();
    await openBroadcast(theirs).catch((failure: unknown) => {
      if (!isRefusal(failure)) throw failure;
    });
    await completeRetainedBroadcast(userId, theirs);
    show({ target: theirs, stopped: true });
    // One of its own leaves the other device its recording.
    return nextBroadcast(theirs);
  }

  /** Has the service open the broadcast, or go on with it. */
  async function prepare(wanted: ConferenceRecordingTarget, userId?: number): Promise<Broadcast> {
    const { new_broadcast: isNew, ...target } = wanted;
    // Its picture would take the place of the one that is sent there.
    if (!isNew && userId !== undefined && (await isBroadcastRecorded(userId, target)))
      throw new Error(t('errors.recordingElsewhere'));
    const broadcast_id = await openBroadcast(wanted);
    // Until now another window may have needed what is left of the one before.
    if (isNew) await beginNewBroadcast(wanted, userId);

    const broadcast = { ...target, broadcast_id };
    const { setConferenceTarget, clearError, clearFinishError, saving, localCommitPending } =
      recorder();
    show({ target: broadcast, stopped: false, isEndedElsewhere: false, loss: undefined });
    setConferenceTarget(broadcast);
    if (userId !== undefined) {
      saveConferenceRecordingPointer(userId, broadcast);
      // An end that the service has not heard of is no longer wanted.
      removeStopMarker(userId, broadcast);
    }
    clearError();
    if (!saving && !localCommitPending) clearFinishError();
    return broadcast;
  }

  async function record(
    broadcast: Broadcast,
    wanted: ConferenceRecordingTarget,
    userId?: number,
  ): Promise<void> {
    try {
      await programme.record(broadcast);
    } catch (failure) {
      if (recorder().recording) recorder().stopRecording('console');
      await programme.stop();
      if (!isOpened(wanted)) {
        show({ target: wanted });
        recorder().setConferenceTarget(wanted);
        if (userId !== undefined) await withdrawBroadcast(userId, broadcast);
      } else if (userId !== undefined) {
        // Whoever stops a recording forgets where to go on.
        saveConferenceRecordingPointer(userId, broadcast);
      }
      throw failure;
    }
    await programme.keepVideo(broadcast);
  }

  function startFailure(failure: unknown): string | undefined {
    if (isGivenUp(failure)) return undefined;
    if (failure instanceof MicrophoneCaptureError) return t('conference.media.deviceFailed');
    return captureErrorMessage(failure);
  }

  /** Begins the broadcast, or goes on with it. */
  async function begin(): Promise<void> {
    if (!store.getState().target || isBusy || isRecordingUnderWay(recorder())) return;
    show({ lifecycleError: undefined, videoArchiveError: undefined });
    await alone('preparing', async () => {
      const userId = signedInUserId();
      try {
        const wanted = await choose(userId);
        if (!wanted) return;
        leaveTranscript();
        // A browser that comes back with two windows would send the broadcast twice.
        const release = await holdLock(startLock(wanted));
        await prepare(wanted, userId)
          .then((broadcast) => record(broadcast, wanted, userId))
          .finally(release);
      } catch (failure) {
        const changed = await changeByOthers(failure, store.getState().target!, userId);
        show({ lifecycleError: startFailure(failure), ...changed });
      } finally {
        closeMicrophoneAhead();
      }
    });
  }

  /** Ends the broadcast for everybody. One that has `endedElsewhere` only ends here. */
  async function end({ endedElsewhere = store.getState().stopped } = {}): Promise<void> {
    const { target, stopped, loss } = store.getState();
    const { starting, stopping, recording, stopRecording } = recorder();
    if ((stopped && !recording) || isBusy || starting || stopping) return;
    if (!isOpened(target)) {
      // One that was begun on the recording home, and that no audience has found yet.
      if (recording) stopRecording();
      return;
    }
    leaveTranscript();
    show({ lifecycleError: undefined });
    await alone('completing', async () => {
      const userId = signedInUserId();
      try {
        if (!endedElsewhere) {
          if (userId === undefined) throw new Error('Broadcast owner is unavailable');
          // Should the page be gone before the service knows, the next one tells it. That of another device may go on.
          if (recording || isSentByThisDevice(userId, target)) markBroadcastStopped(userId, target);
        }
        if (recorder().recording) recorder().stopRecording('console');
        const outcomes = await Promise.allSettled([
          programme.stop(),
          endedElsewhere ? undefined : completeRetainedBroadcast(userId!, target),
        ]);
        const failed = outcomes.find((outcome) => outcome.status === 'rejected');
        if (failed) throw failed.reason;
        if (userId !== undefined) {
          if (!recording) await finishLeftRecording(userId, target);
          clearConferenceRecordingPointer(userId, target);
        }
        show({ stopped: true, isEndedElsewhere: endedElsewhere && !loss });
      } catch (failure) {
        show({ stopped: userId !== undefined && isBroadcastEnded(userId, target) });
        if (endedElsewhere) show({ lifecycleError: errorMessage(failure) });
        else onEndFailed(failure);
      }
    });
  }

  /** What the organizer asks for. Who sends the broadcast ends it at once; all others might end somebody else's talk. */
  async function endWhenSure(): Promise<void> {
    const { target, stopped } = store.getState();
    if (!recorder().recording && isOpened(target) && !stopped) {
      const userId = signedInUserId();
      const isOurs = userId !== undefined && isSentByThisDevice(userId, target);
      if (!(await confirmEnd(isOurs))) return;
      // Another one may have begun while the question stood there.
      if (store.getState().target?.broadcast_id !== target.broadcast_id) return;
    }
    await end();
  }

  /** The broadcast was taken from this device. */
  function giveUp(loss: BroadcastLoss): void {
    const { target } = store.getState();
    const userId = signedInUserId();
    if (isBusy || !isOpened(target) || userId === undefined) return;
    // Whoever comes back to the console does not go on with it.
    markBroadcastEnded(userId, target);
    if (programme.leaveAudience()) {
      forgetAssociation(userId, target);
      show({ stopped: true, loss });
    } else void end({ endedElsewhere: true });
  }

  /** The recording has ended without the console. */
  const endProgramme = () =>
    alone('preparing', async () => {
      try {
        await programme.stop();
      } catch (failure) {
        show({ lifecycleError: errorMessage(failure) });
      }
    });

  const comeBack = (broadcast: Broadcast) =>
    alone('preparing', async () => {
      show({ lifecycleError: undefined });
      try {
        await programme.comeBack(broadcast);
      } catch (failure) {
        show({ lifecycleError: startFailure(failure) });
      }
    });

  /** Does what the recorder, or an earlier page, has left to do. Asked whenever one of them has changed. */
  function follow(): void {
    const { recording, starting, stopping, conferenceTarget } = recorder();
    const { authoritativeStopRequestId: stopId } = recorder();
    const { target, stopped } = store.getState();
    if (!stopId) answeredStopId = undefined;
    if (isBusy || starting || stopping) return;
    if (stopId && stopId !== answeredStopId && isOpened(target) && !stopped) {
      answeredStopId = stopId;
      void end();
    } else if (programme.isSending) {
      if (!recording) void endProgramme();
    } else if (isOpened(target) && !stopped && programme.publisher) {
      const wasInterrupted = interruptedId === target.broadcast_id;
      interruptedId = undefined;
      // Nobody but its user hears a recording that has begun elsewhere.
      const isOurs = conferenceTarget?.broadcast_id === target.broadcast_id;
      if (recording && isOurs) void comeBack(target);
      else if (!recording && wasInterrupted) void begin();
    }
  }

  return {
    store,
    begin,
    end,
    endWhenSure,
    giveUp,
    follow,

    /** Whether others may change what there is to do: nothing is sent from here, and nothing begins or ends. */
    isIdle(): boolean {
      const { target, stopped } = store.getState();
      if (isBusy || isRecordingUnderWay(recorder())) return false;
      return !target || !keyOfUnanswered(stopped ? nextBroadcast(target) : target);
    },

    /** What is to be broadcast by now. One that is over stays the last one until another begins. */
    renew({ target: { new_broadcast, ...next } }: BroadcastEntry): void {
      const { target } = store.getState();
      const isOver = isOpened(target) && new_broadcast === true;
      const last = {
        broadcast_id: target?.broadcast_id,
        broadcast_sequence: next.broadcast_sequence! - 1,
      };
      const shown = isOver ? { ...next, ...last } : { ...next, new_broadcast };
      recorder().setConferenceTarget(shown);
      show({ target: shown, stopped: isOver, loss: undefined });
    },

    /** The console has found out what is to be broadcast; nothing when it is not to be. */
    take(entry?: BroadcastEntry): void {
      interruptedId = entry?.autoResumeBroadcastId;
      // That was another recording, or the entry knows of it.
      answeredStopId = recorder().authoritativeStopRequestId;
      const target = entry?.target;
      recorder().setConferenceTarget(target);
      if (target) readChoices(target);
      const userId = signedInUserId();
      const isTakenOver =
        userId !== undefined && isOpened(target) && isBroadcastEnded(userId, target);
      const loss = isTakenOver ? 'takenOver' : undefined;
      show({ target, stopped: isTakenOver, loss, lifecycleError: undefined });
    },

    /** The way to the audience was lost for good, while the recording goes on. */
    async sendAgain(): Promise<void> {
      const { target } = store.getState();
      if (isOpened(target) && programme.isSending && !isBusy) await comeBack(target);
    },

    /** Somebody has told the service that the broadcast is over. */
    noteEnd: (): void => show({ stopped: true }),

    /** The panel that sends the picture, once it is on the page. */
    connectPublisher(publisher: BroadcastOutput['publisher']): void {
      programme.publisher = publisher;
    },

    /** Returns what ends it, with the page. */
    open(): () => void {
      programme.enter();
      const unfollow = useRecorderStore.subscribe((now, before) => {
        if (now.paused !== before.paused) programme.followPause(now);
        follow();
      });
      return () => {
        unfollow();
        programme.leave();
      };
    },
  };
}

export type BroadcastSteps = ReturnType<typeof broadcastSteps>;
