/*
 * Works out, after the service has refused a request, whether someone else's action explains it.
 * The broadcasts of the session are read again and compared with the target: a different open
 * broadcast becomes the new target, and a target that has ended is reported as stopped.
 */
import { readStoppedBroadcasts } from '#features/recorderState/conference/broadcastMarkers.ts';
import type { ConferenceRecordingTarget } from '#models/conferences/target.ts';
import { t } from '#i18n/texts.ts';
import { isRefusal } from '#transport/failures/errors.ts';
import { isOpenBroadcast } from '../broadcasts/isOpenBroadcast.ts';
import { readOrganizerBroadcasts } from '#models/conferences/readOrganizerBroadcasts.ts';

interface ChangeByOthers {
  target?: ConferenceRecordingTarget;
  stopped: boolean;
  lifecycleError?: string;
}

/**
 * Returns the change by another organizer or window that made the service refuse a request. Undefined if there is none.
 */
export async function changeByOthers(
  refusal: unknown,
  { new_broadcast: _wanted, ...target }: ConferenceRecordingTarget,
  userId?: number,
): Promise<ChangeByOthers | undefined> {
  if (!isRefusal(refusal)) return undefined;
  // A failed read counts as an empty list, so the result is undefined instead of a second error.
  const broadcasts = await readOrganizerBroadcasts(target).catch(() => []);
  const withdrawn = userId === undefined ? [] : readStoppedBroadcasts(userId, target);
  const open = broadcasts.find(
    ({ broadcast }) =>
      isOpenBroadcast(broadcast) &&
      !withdrawn.some(({ broadcast_id }) => broadcast_id === broadcast.broadcast_id),
  );
  // With target 5 and open broadcast 6, the result points to 6. A target without an id gives way
  // to the open broadcast too.
  if (open && open.broadcast.broadcast_id !== target.broadcast_id) {
    const { broadcast, number: broadcast_sequence } = open;
    return {
      target: { ...target, broadcast_id: broadcast.broadcast_id, broadcast_sequence },
      stopped: false,
      lifecycleError: t('conference.record.alreadyLive'),
    };
  }
  const hasEnded = broadcasts.some(
    ({ broadcast }) => broadcast.broadcast_id === target.broadcast_id && broadcast.ended_at,
  );
  return hasEnded ? { stopped: true, lifecycleError: undefined } : undefined;
}
