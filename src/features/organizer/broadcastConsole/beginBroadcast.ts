import { isStillWanted } from '#base/isStillWanted.ts';
import { recordedBroadcasts } from '#features/continuity/opening/associations.ts';
import { isBroadcastRecorded } from '#features/continuity/opening/recordedElsewhere.ts';
import { expectMicrophone } from '#features/microphone/devices/openAhead.ts';
import { UserFacingError } from '#features/microphone/userFacingError.ts';
import {
  completeBroadcast,
  completeStoppedBroadcasts,
} from '#features/recorderState/conference/broadcastCompletion.ts';
import {
  type BroadcastIds,
  markBroadcastStopped,
  removeStopMarker,
} from '#features/recorderState/conference/broadcastMarkers.ts';
import { saveConferenceRecordingPointer } from '#features/recorderState/conference/recoveryPointer.ts';
import { useRecorderStore } from '#features/recorderState/recorderStore.ts';
import { beginNewBroadcast } from '#features/recording/beginNewBroadcast.ts';
import { t } from '#i18n/texts.ts';
import { organizerBroadcastApi } from '#models/conferences/api.ts';
import {
  type ConferenceRecordingTarget,
  type ConferenceSessionIds,
  sameConferenceSession,
} from '#models/conferences/target.ts';
import { isDeviceRecording } from '#transport/session/runningRecording.ts';
import { isBroadcastOver } from '../broadcasts/forgetEndedBroadcast.ts';
import type { BroadcastOutput } from './broadcastOutput.ts';
import { expectTransport } from './expectTransport.ts';
import { keyOfUnanswered, openBroadcast } from './openBroadcast.ts';
import { broadcastAfter, isOpened, type OpenedBroadcast } from './openedBroadcast.ts';
import { findOtherSender } from './otherSender.ts';

/** Ends and removes a broadcast that never reached its audience. Otherwise the audience would wait for it in vain. */
async function withdrawBroadcast(userId: number, broadcast: BroadcastIds): Promise<void> {
  // Because of this marker, the request below is repeated later if it fails.
  markBroadcastStopped(userId, broadcast);
  const { conference_id, session_id, broadcast_id } = broadcast;
  try {
    await completeBroadcast(userId, broadcast);
    await organizerBroadcastApi.detachSessionMoment(conference_id, session_id, broadcast_id);
  } catch {
    // At worst, an empty broadcast remains in the organizers' list.
  }
}

/** Whether another page of this device is broadcasting a different session. */
async function isOtherTalkOnAir(userId: number, session: ConferenceSessionIds): Promise<boolean> {
  for (const { recordingId, broadcast } of recordedBroadcasts(userId)) {
    if (sameConferenceSession(broadcast, session)) continue;
    if (!(await isDeviceRecording(recordingId))) continue;
    // If this request fails, the other session may still have an audience.
    if (!(await isBroadcastOver(broadcast).catch(() => false))) return true;
  }
  return false;
}

export interface StartConsole {
  /** Closes the live transcript of another device's recording. */
  leaveTranscript: () => void;
  /**
   * Asks the organizer whether to end the broadcast of another device and send from this device. `since` is the time
   * when that broadcast began.
   */
  confirmTakeOver: (since: string) => Promise<boolean>;
  /** Asks the organizer whether the audience of another talk may hear this one, too. */
  confirmSecondTalk: () => Promise<boolean>;
}

/** The broadcast that the console shows. It is shown again if a new broadcast can't be started. */
interface Shown {
  target: ConferenceRecordingTarget;
  stopped: boolean;
  stoppedAtMs?: number;
}

interface StartParts {
  userId: number;
  console: StartConsole;
  output: BroadcastOutput;
  show: (shown: Shown) => void;
  /** When the organizer last pressed a button: to start the broadcast, or to answer a question. */
  askedAt: number;
}

/** Returns the broadcast to open or resume. If the shown broadcast is over, this is the next one of the session. */
const broadcastToStart = ({ target, stopped }: Shown): ConferenceRecordingTarget =>
  stopped ? broadcastAfter(target) : target;

/**
 * Throws if the organizer has left the console, or pressed the button too long ago, for example before the laptop
 * slept.
 */
function expectOrganizer({ output, askedAt }: StartParts): void {
  output.expectOpenConsole();
  if (!isStillWanted('begin', askedAt)) throw new UserFacingError(t('errors.askedLongAgo'));
}

/**
 * Returns whether to begin. If another page of this device is broadcasting a different talk, the organizer decides.
 * They may have forgotten to end that talk.
 */
async function mayBegin(target: ConferenceRecordingTarget, parts: StartParts): Promise<boolean> {
  if (!(await isOtherTalkOnAir(parts.userId, target))) return true;
  const isSure = await parts.console.confirmSecondTalk();
  parts.askedAt = Date.now();
  return isSure;
}

/**
 * Ends the broadcast of another device, so that this device can send the session. Returns undefined if the organizer
 * declines.
 */
async function takeOver(shown: Shown, parts: StartParts): Promise<Shown | undefined> {
  const { userId, console, show } = parts;
  const target = broadcastToStart(shown);
  // If the response to an earlier start was lost, the open broadcast may be this device's own. Then there is nothing to
  // take over.
  if (keyOfUnanswered(target)) return shown;
  const other = await findOtherSender(userId, target);
  if (!other) return shown;
  const { broadcast, number: broadcast_sequence } = other;
  if (!(await console.confirmTakeOver(broadcast.started_at))) return undefined;
  parts.askedAt = Date.now();
  const theirs = { ...target, broadcast_id: broadcast.broadcast_id, broadcast_sequence };
  // End the other device's broadcast only if this device can send one.
  await expectMicrophone();
  await expectTransport(theirs);
  expectOrganizer(parts);
  await completeBroadcast(userId, theirs);
  const ended = { target: theirs, stopped: true, stoppedAtMs: Date.now() };
  show(ended);
  return ended;
}

/** Shows an opened broadcast, and stores it, so that this device can resume it after a reload. */
function enter(broadcast: OpenedBroadcast, { userId, show }: StartParts): void {
  show({ target: broadcast, stopped: false });
  saveConferenceRecordingPointer(userId, broadcast);
  // Remove the marker of an earlier request to end this broadcast, because the marker would end the resumed broadcast.
  removeStopMarker(userId, broadcast);
  const { clearError, clearFinishError, saving, localCommitPending } = useRecorderStore.getState();
  clearError();
  if (!saving && !localCommitPending) clearFinishError();
}

/** Opens or resumes the broadcast at the service, then records and sends it. */
async function send(shown: Shown, parts: StartParts): Promise<void> {
  const { userId, output, show } = parts;
  const newTarget = broadcastToStart(shown);
  const { new_broadcast: isNew, ...target } = newTarget;
  // Another page of this device may be sending this broadcast. Starting it here would replace the picture of the other
  // page.
  if (!isNew && (await isBroadcastRecorded(userId, target)))
    throw new Error(t('errors.recordingElsewhere'));
  await expectMicrophone();
  // The service opens no new broadcast beside an open one, so first repeat failed requests to end earlier broadcasts.
  if (isNew) await completeStoppedBroadcasts(userId, newTarget);
  const broadcast_id = await openBroadcast(newTarget);
  const begun = !isOpened(newTarget) && { broadcast_started_at: new Date().toISOString() };
  const broadcast = { ...target, ...begun, broadcast_id };
  try {
    expectOrganizer(parts);
    // Delete the data of the earlier broadcast only now, because another window could have used the data to resume.
    if (isNew) await beginNewBroadcast(newTarget, userId);
    enter(broadcast, parts);
    await output.record(broadcast);
  } catch (failure) {
    await output.stop();
    if (!isOpened(newTarget)) {
      show(shown);
      await withdrawBroadcast(userId, broadcast);
    }
    throw failure;
  }
  await output.startVideo(broadcast);
}

/** Starts or resumes the broadcast that the console shows. Does nothing if the organizer declines a question. */
export async function beginBroadcast(shown: Shown, parts: StartParts): Promise<void> {
  if (!(await mayBegin(shown.target, parts))) return;
  const shownNow = await takeOver(shown, parts);
  if (!shownNow) return;
  parts.console.leaveTranscript();
  await send(shownNow, parts);
}
