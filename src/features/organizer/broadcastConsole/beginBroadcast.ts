import { isStillWanted } from '#base/isStillWanted.ts';
import { holdLock } from '#base/locks.ts';
import { isBroadcastRecorded } from '#features/continuity/opening/recordedElsewhere.ts';
import { expectMicrophone } from '#features/microphone/devices/openAhead.ts';
import { UserFacingError } from '#features/microphone/userFacingError.ts';
import {
  completeRetainedBroadcast,
  retryRetainedBroadcastCompletions,
} from '#features/recorderState/conference/broadcastCompletion.ts';
import { removeStopMarker } from '#features/recorderState/conference/broadcastMarkers.ts';
import { saveConferenceRecordingPointer } from '#features/recorderState/conference/recoveryPointer.ts';
import { isRecordingUnderWay } from '#features/recorderState/phase.ts';
import { useRecorderStore } from '#features/recorderState/recorderStore.ts';
import { beginNewBroadcast } from '#features/recording/beginNewBroadcast.ts';
import type { ConferenceRecordingTarget } from '#models/conferences/target.ts';
import { t } from '#i18n/texts.ts';
import type { BroadcastOutput } from './broadcastOutput.ts';
import { expectTransport } from './expectTransport.ts';
import { openBroadcast } from './openBroadcast.ts';
import { broadcastAfter, isOpened, type OpenedBroadcast } from './openedBroadcast.ts';
import { findOtherSender } from './otherSender.ts';
import { keyOfUnanswered, startLock } from './unansweredStart.ts';
import { withdrawBroadcast } from './withdrawBroadcast.ts';

export interface StartConsole {
  /** Reading along with another device ends once this one has something to do. */
  leaveTranscript: () => void;
  /** Another device sends the session since then. Answers whether this one is to do so in its place. */
  confirmTakeOver: (since: string) => Promise<boolean>;
}

interface StartParts {
  console: StartConsole;
  output: BroadcastOutput;
  showTarget: (target: ConferenceRecordingTarget, change?: { stopped: boolean }) => void;
}

/** What the console shows before a start, and again after one that reached nobody. */
interface Shown {
  target: ConferenceRecordingTarget;
  stopped: boolean;
}

/** What is to be begun, or gone on with. */
const wantedOf = ({ target, stopped }: Shown): ConferenceRecordingTarget =>
  stopped ? broadcastAfter(target) : target;

/** Whoever has closed their laptop in between, or waits no more, must not be on the air. */
function expectWanted(since: number): void {
  if (!isStillWanted('begin', since)) throw new UserFacingError(t('errors.askedLongAgo'));
}

/**
 * Takes another device off the air, which keeps its recording. Nothing if the organizer leaves the session to it. Whoever
 * cannot hear the talk, or not send it, leaves it there, too.
 */
async function takeOver(
  shown: Shown,
  userId: number,
  { console, output, showTarget }: StartParts,
): Promise<Shown | undefined> {
  const wanted = wantedOf(shown);
  // What was opened without an answer would be taken for that of another device.
  if (keyOfUnanswered(wanted)) return shown;
  const askedAt = Date.now();
  const other = await findOtherSender(userId, wanted);
  expectWanted(askedAt);
  if (!other) return shown;
  const { broadcast, number: broadcast_sequence } = other;
  // This device was shut out, and nobody has taken its place. The console may show what a colleague sends by now.
  const recorded = useRecorderStore.getState().conferenceTarget;
  const isOwn = shown.stopped && broadcast.broadcast_id === recorded?.broadcast_id;
  if (!isOwn && !(await console.confirmTakeOver(broadcast.started_at))) return undefined;
  const theirs = { ...wanted, broadcast_id: broadcast.broadcast_id, broadcast_sequence };
  const agreedAt = Date.now();
  await expectMicrophone();
  // To ask would put on the air again what was said since.
  if (!isOwn) await expectTransport(theirs);
  output.expectPage();
  expectWanted(agreedAt);
  await completeRetainedBroadcast(userId, theirs);
  showTarget(theirs, { stopped: true });
  return { target: theirs, stopped: true };
}

function enter(
  broadcast: OpenedBroadcast,
  userId: number,
  showTarget: StartParts['showTarget'],
): void {
  showTarget(broadcast, { stopped: false });
  saveConferenceRecordingPointer(userId, broadcast);
  // An end that the service has not heard of is no longer wanted.
  removeStopMarker(userId, broadcast);
  const { clearError, clearFinishError, saving, localCommitPending } = useRecorderStore.getState();
  clearError();
  if (!saving && !localCommitPending) clearFinishError();
}

/** What was recorded without its audience belongs to its user alone. */
async function endPrivateRecording(output: BroadcastOutput): Promise<void> {
  useRecorderStore.getState().stopRecording('console');
  await output.stop();
}

/** Has the service open the broadcast, or go on with it, and sends it. */
async function send(
  shown: Shown,
  userId: number,
  { output, showTarget }: StartParts,
): Promise<void> {
  const wanted = wantedOf(shown);
  const { new_broadcast: isNew, ...target } = wanted;
  const beganAt = Date.now();
  // Its picture would take the place of the one that is sent there.
  if (!isNew && (await isBroadcastRecorded(userId, target)))
    throw new Error(t('errors.recordingElsewhere'));
  // Where nothing is heard, what is recorded in private goes on.
  await expectMicrophone();
  expectWanted(beganAt);
  // The service opens none beside one whose end it has not heard of.
  if (isNew) await retryRetainedBroadcastCompletions(userId, wanted);
  const broadcast_id = await openBroadcast(wanted);
  const begun = !isOpened(wanted) && { broadcast_started_at: new Date().toISOString() };
  const broadcast = { ...target, ...begun, broadcast_id };
  try {
    output.expectPage();
    expectWanted(beganAt);
    if (isRecordingUnderWay(useRecorderStore.getState())) await endPrivateRecording(output);
    // Until now another window may have needed what is left of the one before.
    if (isNew) await beginNewBroadcast(wanted, userId);
    enter(broadcast, userId, showTarget);
    await output.record(broadcast);
  } catch (failure) {
    await output.stop();
    if (!isOpened(wanted)) {
      showTarget(shown.target, { stopped: shown.stopped });
      await withdrawBroadcast(userId, broadcast);
    }
    throw failure;
  }
  await output.keepVideo(broadcast);
}

/** Begins what the console shows, or goes on with it, unless the organizer leaves that to another device. */
export async function beginBroadcast(
  shown: Shown,
  userId: number,
  parts: StartParts,
): Promise<void> {
  const free = await takeOver(shown, userId, parts);
  if (!free) return;
  parts.console.leaveTranscript();
  // A browser that comes back with two windows would send the broadcast twice.
  const release = await holdLock(startLock(free.target));
  await send(free, userId, parts).finally(release);
}
