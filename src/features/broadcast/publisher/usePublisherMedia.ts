import { useEffect, useRef, useState } from 'react';
import { findShownBroadcast } from '#features/recorderState/conference/shownBroadcast.ts';
import { currentTake } from '#features/recorderState/currentTake.ts';
import { useRecorderStore } from '#features/recorderState/recorderStore.ts';
import { t } from '#i18n/texts.ts';
import { organizerBroadcastApi } from '#models/conferences/api.ts';
import type { ConferenceRecordingTarget } from '#models/conferences/target.ts';
import { idleMedia, isLive } from '../connection/mediaState.ts';
import { publisherConnection } from '../connection/publisherConnection.ts';

/** Sends the organizer's picture and sound to the audience of a session. Stops when the component unmounts. */
export function usePublisherMedia(target: ConferenceRecordingTarget, previewId: string) {
  const [state, setState] = useState(idleMedia);
  const [connection] = useState(() => publisherConnection(setState));
  const knownBroadcast = useRef(target.broadcast_id);
  useEffect(() => connection.leave, [connection]);

  /**
   * Returns the id of the broadcast that belongs to this recording, even if another device has begun a newer broadcast.
   */
  const findOwn = () => findShownBroadcast(target, useRecorderStore.getState().activeMomentId);

  /** Requests access to the media of the session, or of its venue if the broadcast isn't known yet. */
  async function join() {
    const { conference_id, session_id, venue_id } = target;
    const knownId = knownBroadcast.current;
    if (venue_id === undefined || knownId !== undefined)
      return organizerBroadcastApi.joinOrganizerConferenceSessionMedia(
        conference_id,
        session_id,
        knownId ?? (await findOwn()),
      );
    return organizerBroadcastApi.joinOrganizerConferenceVenueMedia(
      conference_id,
      venue_id,
      session_id,
      await findOwn(),
    );
  }

  async function start(broadcastId?: number, recorded?: MediaStream): Promise<void> {
    knownBroadcast.current = broadcastId ?? knownBroadcast.current;
    const microphone = recorded ?? currentTake()?.sound?.inputs.stream;
    if (!microphone) throw new Error(t('microphone.unavailable'));
    await connection.connect({ join, previewId, microphone });
  }

  return { ...state, ...connection, isLive: isLive(state), start };
}

export type PublisherMedia = ReturnType<typeof usePublisherMedia>;
