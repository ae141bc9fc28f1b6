import { createStore } from 'zustand';
import { useAuthStore } from '#features/account/session/authStore.ts';
import { readConferenceTranslationLanguages } from '#features/conference/translationChoice.ts';
import { onBroadcastCompleted } from '#features/recorderState/conference/broadcastCompletion.ts';
import { readConferenceTranscriptionMode } from '#features/recorderState/conference/transcriptionMode.ts';
import { isRecordingUnderWay } from '#features/recorderState/phase.ts';
import { useRecorderStore } from '#features/recorderState/recorderStore.ts';
import type { ConferenceRecordingTarget } from '#models/conferences/target.ts';
import type { BroadcastEntry } from './loadEntry.ts';
import { keyOfUnanswered } from './openBroadcast.ts';
import { broadcastAfter, broadcastBefore, isOpened } from './openedBroadcast.ts';

/** The state of the broadcast that a console shows. */
export interface BroadcastState {
  /** The broadcast to start, resume or end. Undefined until it has been loaded. */
  target?: ConferenceRecordingTarget;
  /** The error that explains why the session can't be broadcast. */
  refusal?: unknown;
  /** Whether the broadcast is over, at least for this device. The next start then opens a new broadcast. */
  stopped: boolean;
  /** When the broadcast ended. Set together with `stopped`. */
  stoppedAtMs?: number;
  /** Set while a broadcast is being started or ended. */
  busy?: 'preparing' | 'completing';
  /** The message of the last start or end that failed. */
  lifecycleError?: string;
  /** The message about a problem with the video. */
  videoArchiveError?: string;
  /** The id of the broadcast that this device was sending a moment ago, for example before a reload. It is resumed. */
  interruptedId?: number;
  /** The last request of the service to stop that this console has followed, or that is older than the broadcast. */
  answeredStopId?: string;
}

const recorder = () => useRecorderStore.getState();

/** Restores the languages and the transcription mode that the organizer has chosen for this session before. */
function readChoices({ conference_id, session_id }: ConferenceRecordingTarget): void {
  const userId = useAuthStore.getState().user?.id;
  if (userId === undefined) return;
  const session = [userId, conference_id, session_id] as const;
  recorder().setTranscriptOutputLanguages(readConferenceTranslationLanguages(...session));
  recorder().setTranscriptionMode(readConferenceTranscriptionMode(...session));
}

/** Holds the broadcast that a console shows, and follows what other organizers and pages do with it. */
export class ConsoleBroadcast {
  readonly store = createStore<BroadcastState>(() => ({ stopped: false }));
  #forgetEnd = () => {};

  get state(): BroadcastState {
    return this.store.getState();
  }

  change = (change: Partial<BroadcastState>): void =>
    this.store.setState(({ stopped }) =>
      change.stopped && !stopped ? { stoppedAtMs: Date.now(), ...change } : change,
    );

  /** Shows another broadcast. The next recording of this page belongs to it. */
  show(target: ConferenceRecordingTarget | undefined, change: Partial<BroadcastState> = {}): void {
    this.change({ target, ...change });
    recorder().setConferenceTarget(target);
    this.#forgetEnd();
    const userId = useAuthStore.getState().user?.id;
    if (userId === undefined || !isOpened(target)) return;
    // The broadcast may also be ended on another page of the application, or with "Stop" in the dock.
    this.#forgetEnd = onBroadcastCompleted(userId, target, () => this.change({ stopped: true }));
  }

  /** Shows the broadcast that was loaded for this console, or the reason why there is none. */
  showEntry(entry?: BroadcastEntry, refusal?: unknown): void {
    const target = entry?.target;
    if (target) readChoices(target);
    this.show(target, {
      stopped: false,
      refusal,
      lifecycleError: undefined,
      interruptedId: entry?.goesOn ? entry.target.broadcast_id : undefined,
      answeredStopId: recorder().authoritativeStopRequestId,
    });
  }

  /**
   * Updates an idle console with changes by other organizers. A broadcast that has ended stays visible until the next
   * one starts.
   */
  updateEntry(entry: BroadcastEntry): void {
    const { target: next } = entry;
    const { target: shown } = this.state;
    // While the session could not be broadcast, the chosen languages and transcription mode were reset, so restore
    // them.
    if (!shown) readChoices(next);
    if (!isOpened(shown) || !next.new_broadcast) return this.show(next, { stopped: false });
    this.show(broadcastBefore(next, shown.broadcast_id), { stopped: true });
  }

  /**
   * Whether the console may show changes by other organizers. False while this device is recording, starting or ending
   * a broadcast.
   */
  isIdle = (): boolean => {
    const { target, stopped, busy } = this.state;
    if (busy || isRecordingUnderWay(recorder())) return false;
    return !target || !keyOfUnanswered(stopped ? broadcastAfter(target) : target);
  };

  /** Stops following the broadcast. */
  leave(): void {
    this.#forgetEnd();
  }
}
