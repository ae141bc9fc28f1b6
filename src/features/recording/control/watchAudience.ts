import { abortable, abortableDelay } from '#base/abortable.ts';
import { forgetAssociation } from '#features/continuity/opening/associations.ts';
import { forgetConferenceRecording } from '#features/realtime/transcription.ts';
import { attachConferenceMoment } from '#features/recorderState/conference/attachMoment.ts';
import { showConferenceLoss, showSessionPage } from '#features/recorderState/changes.ts';
import {
  type BroadcastIds,
  markBroadcastEnded,
} from '#features/recorderState/conference/broadcastMarkers.ts';
import { mediaLosses } from '#features/recorderState/conference/mediaLosses.ts';
import { findShownBroadcast } from '#features/recorderState/conference/shownBroadcast.ts';
import { useRecorderStore } from '#features/recorderState/recorderStore.ts';
import type { ConferenceLoss, SessionPage } from '#features/recorderState/state.ts';
import { conferenceApi } from '#models/conferences/api.ts';
import { readOrganizerBroadcasts } from '#models/conferences/readOrganizerBroadcasts.ts';
import type { ConferenceRecordingTarget } from '#models/conferences/target.ts';
import { isNotFoundError, isShutOut } from '#transport/failures/errors.ts';
import type { Take } from '../take/take.ts';
import { stopRecording } from './stop.ts';

const intervalMs = 10_000;

/** How long the recording continues after its broadcast was ended, because another device may be taking over. */
const takeOverPatienceMs = 300_000;

/**
 * Waits until the next check. If the connection to the audience breaks, the check is due at once, because somebody may
 * have ended the broadcast.
 */
const untilNextCheck = (signal: AbortSignal): Promise<void> =>
  abortable(
    signal,
    (stop) => mediaLosses.add(() => stop(new Error('The connection to the audience is lost'))),
    (waiting) => abortableDelay(intervalMs, waiting),
  ).catch(() => signal.throwIfAborted());

/**
 * Whether the audience can still follow this device, and if not, why. "missing": the service doesn't list the broadcast
 * any more.
 */
type AudienceReading = 'followed' | 'takenOver' | 'ended' | 'missing' | 'shutOut';

async function readAudience({ broadcast_id, ...session }: BroadcastIds): Promise<AudienceReading> {
  try {
    const broadcasts = (await readOrganizerBroadcasts(session)).map(({ broadcast }) => broadcast);
    const ours = broadcasts.find((each) => each.broadcast_id === broadcast_id);
    if (ours && !ours.ended_at && ours.resumable !== false) return 'followed';
    const ownSequence = ours?.sequence ?? 0;
    if (broadcasts.some(({ live, sequence }) => live && sequence > ownSequence)) return 'takenOver';
    return ours ? 'ended' : 'missing';
  } catch (failure) {
    if (isShutOut(failure)) return 'shutOut';
    throw failure;
  }
}

/** Returns the loss to show after a reading. `shownLoss` is the loss that is shown now. */
function lossAfter(
  shownLoss: ConferenceLoss | undefined,
  reading: AudienceReading,
  lastReading?: AudienceReading,
): ConferenceLoss | undefined {
  // These two readings may be errors of the service, so wait for a second one.
  if ((reading === 'missing' || reading === 'shutOut') && reading !== lastReading) return shownLoss;
  switch (reading) {
    case 'followed':
      return shownLoss;
    case 'ended':
    // The user who has ended the broadcast may have deleted it, too.
    case 'missing':
      return shownLoss === 'takenOver' || shownLoss === 'offAir' ? 'offAir' : 'ended';
    default:
      return reading;
  }
}

async function readPage(target: ConferenceRecordingTarget): Promise<SessionPage | undefined> {
  const { conference_slug, session_id, session_title } = target;
  try {
    const found = await conferenceApi.getConferenceSession(conference_slug, session_id);
    const { title, published } = found.session;
    return { title, isPublic: published && found.conference.status === 'published' };
  } catch (failure) {
    const { title = session_title } = useRecorderStore.getState().sessionPage ?? {};
    return isNotFoundError(failure) ? { title, isPublic: false } : undefined;
  }
}

/** Returns the broadcast in which the audience follows the recording, or undefined if there is none yet. */
async function findBroadcast(target: ConferenceRecordingTarget): Promise<BroadcastIds | undefined> {
  const { activeMomentId, conferenceAttachStatus } = useRecorderStore.getState();
  const momentId = conferenceAttachStatus === 'attached' ? activeMomentId : undefined;
  const broadcast_id = await findShownBroadcast(target, momentId);
  return broadcast_id === undefined ? undefined : { ...target, broadcast_id };
}

/**
 * Returns the broadcast, and whether its audience can still follow this device. Returns undefined if there is no
 * broadcast yet, or if the service can't be reached.
 */
async function readBroadcast(target: ConferenceRecordingTarget) {
  try {
    const broadcast = await findBroadcast(target);
    return broadcast && { broadcast, reading: await readAudience(broadcast) };
  } catch {
    return undefined;
  }
}

/** Separates the recording from a broadcast that has ended for this device. The rest of the recording is private. */
function leaveBroadcast(ownerId: number, broadcast: BroadcastIds): void {
  markBroadcastEnded(ownerId, broadcast);
  forgetAssociation(ownerId, broadcast);
  forgetConferenceRecording();
}

/**
 * Checks regularly whether the audience can still follow the recording, and shows the result on every page. If somebody
 * ends the broadcast, the recording of a console ends, too.
 */
export async function watchAudience(take: Take): Promise<void> {
  const { ownerId, conferenceTarget: target } = take.request;
  if (ownerId === undefined || !target) return;
  const isOfConsole = target.broadcast_id !== undefined;
  let lastReading: AudienceReading | undefined;
  let lostAt = 0;
  for (;;) {
    await untilNextCheck(take.inputsSignal);
    const { conferenceLoss: shownLoss, activeMomentId } = useRecorderStore.getState();
    // The rest of this recording stays private, even if the user may organize the session again.
    if (shownLoss === 'shutOut') continue;
    const [page, found] = await Promise.all([readPage(target), readBroadcast(target)]);
    // The recording has ended during the requests, so its user needs no message.
    if (!take.isRunning) return;
    if (page) showSessionPage(page);
    // Without a broadcast or an answer, the last result stays.
    if (!found) continue;
    const { broadcast, reading } = found;
    const loss = lossAfter(shownLoss, reading, lastReading);
    // The service has refused access only once, but may have separated the recording from its session. So attach the
    // recording again.
    if (reading === 'followed' && lastReading === 'shutOut' && activeMomentId !== undefined)
      void attachConferenceMoment(activeMomentId, target);
    lastReading = reading;
    if (loss && loss !== shownLoss) {
      lostAt = Date.now();
      showConferenceLoss(loss);
      if (isOfConsole) leaveBroadcast(ownerId, broadcast);
    } else if (loss === 'ended' && isOfConsole && Date.now() - lostAt > takeOverPatienceMs) {
      stopRecording('console');
    }
  }
}
