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
const untilNextLook = (signal: AbortSignal): Promise<void> =>
  abortable(
    signal,
    (stop) => mediaLosses.add(() => stop(new Error('The connection to the audience is lost'))),
    (waiting) => abortableDelay(intervalMs, waiting),
  ).catch(() => signal.throwIfAborted());

interface Look {
  loss?: ConferenceLoss;
  /** Set if the response leaves no doubt. Otherwise a second check must have the same result. */
  isSure?: boolean;
}

async function look({ broadcast_id, ...session }: BroadcastIds): Promise<Look> {
  try {
    const broadcasts = (await readOrganizerBroadcasts(session)).map(({ broadcast }) => broadcast);
    // If our broadcast is missing, the user who ended it may have deleted it, too.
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

/** Returns the broadcast in which the audience follows the recording, or undefined if there is none yet. */
async function findBroadcast(target: ConferenceRecordingTarget): Promise<BroadcastIds | undefined> {
  const { activeMomentId, conferenceAttachStatus } = useRecorderStore.getState();
  const momentId = conferenceAttachStatus === 'attached' ? activeMomentId : undefined;
  const broadcast_id = await findShownBroadcast(target, momentId);
  return broadcast_id === undefined ? undefined : { ...target, broadcast_id };
}

/** Separates the recording from a broadcast that has ended for this device. The rest of the recording is private. */
function forget(ownerId: number, broadcast: BroadcastIds): void {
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
  let suspected: ConferenceLoss | undefined;
  let endedAt = 0;
  for (;;) {
    await untilNextLook(take.inputsSignal);
    const { conferenceLoss: known, activeMomentId } = useRecorderStore.getState();
    // The rest of this recording stays private, even if the user may organize the session again.
    if (known === 'shutOut') continue;
    const reading = readPage(target);
    const broadcast = await findBroadcast(target).catch(() => undefined);
    const found = broadcast && (await look(broadcast).catch(() => undefined));
    const page = await reading;
    // The recording has ended during the requests, so its user needs no message.
    if (!take.isRunning) return;
    if (page) showSessionPage(page);
    // If the service didn't answer, the last result stays.
    if (!found) continue;
    const { isSure } = found;
    const wasTakenOver = known === 'takenOver' || known === 'offAir';
    const loss = wasTakenOver && found.loss === 'ended' ? 'offAir' : found.loss;
    const isBelieved = isSure || loss === suspected;
    // The service has refused access only once, but may have separated the recording from its session. So attach the
    // recording again.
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
