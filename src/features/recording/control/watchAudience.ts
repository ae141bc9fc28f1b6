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

/** Whoever takes over ends the broadcast before they open their own, and may have to try that again. */
const takeOverPatienceMs = 300_000;

/** Where the way to the audience breaks, somebody may just have ended the broadcast. */
const untilNextLook = (signal: AbortSignal): Promise<void> =>
  abortable(
    signal,
    (stop) => mediaLosses.add(() => stop(new Error('The way to the audience is lost'))),
    (waiting) => abortableDelay(intervalMs, waiting),
  ).catch(() => signal.throwIfAborted());

interface Look {
  loss?: ConferenceLoss;
  /** The service says so itself. Any other answer may be a mistake, and needs another one that agrees. */
  isSure?: boolean;
}

async function look({ broadcast_id, ...session }: BroadcastIds): Promise<Look> {
  try {
    const broadcasts = (await readOrganizerBroadcasts(session)).map(({ broadcast }) => broadcast);
    // Who has ended it may have deleted it.
    const ours = broadcasts.find((each) => each.broadcast_id === broadcast_id);
    if (ours && !ours.ended_at && ours.resumable !== false) return {};
    const isFollowed = broadcasts.some(
      ({ live, sequence }) => live && sequence > (ours?.sequence ?? 0),
    );
    return isFollowed
      ? { loss: 'takenOver', isSure: true }
      : { loss: 'ended', isSure: ours !== undefined };
  } catch (failure) {
    if (isShutOut(failure)) return { loss: 'shutOut' };
    throw failure;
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

/** The broadcast in which the audience follows the recording, once there is one. */
async function findBroadcast(target: ConferenceRecordingTarget): Promise<BroadcastIds | undefined> {
  const { activeMomentId, conferenceAttachStatus } = useRecorderStore.getState();
  const momentId = conferenceAttachStatus === 'attached' ? activeMomentId : undefined;
  const broadcast_id = await findShownBroadcast(target, momentId);
  return broadcast_id === undefined ? undefined : { ...target, broadcast_id };
}

/** The broadcast is over for this device: nobody goes on with it here, and what is recorded belongs to its user alone. */
function forget(ownerId: number, broadcast: BroadcastIds): void {
  markBroadcastEnded(ownerId, broadcast);
  forgetAssociation(ownerId, broadcast);
  forgetConferenceRecording();
}

/**
 * Tells everybody what becomes of the audience of a session, whatever page its organizer is on: whether it finds the
 * session, and whether it still follows the recording. Another device may take over, and end its broadcast or fail to send
 * it. The recording goes on, unless somebody ends the broadcast and nobody takes over.
 */
export async function watchAudience(take: Take): Promise<void> {
  const { ownerId, conferenceTarget: target } = take.request;
  if (ownerId === undefined || !target) return;
  const isOfConsole = target.broadcast_id !== undefined;
  let suspected: ConferenceLoss | undefined;
  let endedAt = 0;
  for (;;) {
    await untilNextLook(take.hearing);
    const { conferenceLoss: known, activeMomentId } = useRecorderStore.getState();
    // What is recorded now stays its user's, also once they are let in again.
    if (known === 'shutOut') continue;
    const reading = readPage(target);
    const broadcast = await findBroadcast(target).catch(() => undefined);
    const found = broadcast && (await look(broadcast).catch(() => undefined));
    const page = await reading;
    // Whoever ends it from here knows.
    if (!take.isRunning) return;
    if (page) showSessionPage(page);
    // Whoever is not answered knows no more than before.
    if (!found) continue;
    const { isSure } = found;
    const wasTakenOver = known === 'takenOver' || known === 'offAir';
    const loss = wasTakenOver && found.loss === 'ended' ? 'offAir' : found.loss;
    const isBelieved = isSure || loss === suspected;
    // Who was shut out for a moment by mistake is off the air until they say again what they record.
    if (!loss && suspected === 'shutOut' && activeMomentId !== undefined)
      void attachConferenceMoment(activeMomentId, target);
    suspected = loss;
    if (loss && isBelieved && loss !== known) {
      endedAt = Date.now();
      showConferenceLoss(loss);
      if (isOfConsole) forget(ownerId, broadcast!);
    } else if (known === 'ended' && isOfConsole && Date.now() - endedAt > takeOverPatienceMs) {
      stopRecording('console');
    }
  }
}
