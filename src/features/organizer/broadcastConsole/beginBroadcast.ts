import { isStillWanted } from '#base/isStillWanted.ts';
import { holdLock } from '#base/locks.ts';
import { isBroadcastRecorded } from '#features/continuity/opening/recordedElsewhere.ts';
import { retryRetainedBroadcastCompletions } from '#features/recorder/conference/broadcastCompletion.ts';
import { removeStopMarker } from '#features/recorder/conference/broadcastMarkers.ts';
import { saveConferenceRecordingPointer } from '#features/recorder/conference/recoveryPointer.ts';
import { isRecordingUnderWay } from '#features/recorder/phase.ts';
import { useRecorderStore } from '#features/recorder/recorderStore.ts';
import { beginNewBroadcast } from '#features/recording/beginNewBroadcast.ts';
import type { ConferenceRecordingTarget } from '#models/conferences/target.ts';
import { t } from '#i18n/texts.ts';
import type { BroadcastOutput } from './broadcastOutput.ts';
import { openBroadcast } from './openBroadcast.ts';
import { broadcastAfter, isOpened, type OpenedBroadcast } from './openedBroadcast.ts';
import { findOtherSender } from './otherSender.ts';
import { takeOver } from './takeOver.ts';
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

/** Whoever has closed their laptop in between, or waits no more, must not be on the air. */
function expectWanted(since: number): void {
  if (!isStillWanted('begin', since))
    throw new DOMException('The start took too long', 'AbortError');
}

/** What is to be begun, or gone on with. Nothing if the organizer leaves that to another device, which does it now. */
async function choose(
  { target, stopped }: { target?: ConferenceRecordingTarget; stopped: boolean },
  userId: number,
  { console, output, showTarget }: StartParts,
): Promise<ConferenceRecordingTarget | undefined> {
  const wanted = stopped ? broadcastAfter(target!) : target!;
  // What was opened without an answer would be taken for that of another device.
  if (keyOfUnanswered(wanted)) return wanted;
  const askedAt = Date.now();
  const other = await findOtherSender(userId, wanted);
  expectWanted(askedAt);
  if (!other) return wanted;
  const { broadcast, number: broadcast_sequence } = other;
  // This device was shut out, and nobody has taken its place. The console may show what a colleague sends by now.
  const recorded = useRecorderStore.getState().conferenceTarget;
  const isOwn = stopped && broadcast.broadcast_id === recorded?.broadcast_id;
  if (!isOwn && !(await console.confirmTakeOver(broadcast.started_at))) return undefined;
  const theirs = { ...wanted, broadcast_id: broadcast.broadcast_id, broadcast_sequence };
  await takeOver(userId, theirs, output.expectPage);
  showTarget(theirs, { stopped: true });
  return broadcastAfter(theirs);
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
  wanted: ConferenceRecordingTarget,
  userId: number,
  { output, showTarget }: StartParts,
): Promise<void> {
  const { new_broadcast: isNew, ...target } = wanted;
  const beganAt = Date.now();
  // Its picture would take the place of the one that is sent there.
  if (!isNew && (await isBroadcastRecorded(userId, target)))
    throw new Error(t('errors.recordingElsewhere'));
  // The service opens none beside one whose end it has not heard of.
  if (isNew) await retryRetainedBroadcastCompletions(userId, wanted);
  const broadcast = { ...target, broadcast_id: await openBroadcast(wanted) };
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
      showTarget(wanted);
      await withdrawBroadcast(userId, broadcast);
    }
    throw failure;
  }
  await output.keepVideo(broadcast);
}

/** Begins what the console shows, or goes on with it, unless the organizer leaves that to another device. */
export async function beginBroadcast(
  shown: { target?: ConferenceRecordingTarget; stopped: boolean },
  userId: number,
  parts: StartParts,
): Promise<void> {
  const wanted = await choose(shown, userId, parts);
  if (!wanted) return;
  parts.console.leaveTranscript();
  // A browser that comes back with two windows would send the broadcast twice.
  const release = await holdLock(startLock(wanted));
  await send(wanted, userId, parts).finally(release);
}
