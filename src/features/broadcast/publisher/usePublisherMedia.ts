import { useEffect, useRef, useState } from 'react';
import { findShownBroadcast } from '#features/recorderState/conference/shownBroadcast.ts';
import { currentTake } from '#features/recorderState/currentTake.ts';
import { useRecorderStore } from '#features/recorderState/recorderStore.ts';
import { organizerBroadcastApi } from '#models/conferences/api.ts';
import type { ConferenceRecordingTarget } from '#models/conferences/target.ts';
import { t } from '#i18n/texts.ts';
import { idleMedia } from '../connection/mediaState.ts';
import { publisherConnection } from '../connection/publisherConnection.ts';
import { keepSources, readSources } from './keptSources.ts';

/** What the audience of a session gets from the organizer. It ends with the component. */
export function usePublisherMedia(target: ConferenceRecordingTarget, previewId: string) {
  const [state, setState] = useState(idleMedia);
  const [connection] = useState(() => publisherConnection(setState));
  const knownBroadcast = useRef(target.broadcast_id);
  useEffect(() => connection.leave, [connection]);

  /** Nobody must come into the broadcast of a device that has taken over. */
  const findOwn = () => findShownBroadcast(target, useRecorderStore.getState().activeMomentId);

  /** Without a broadcast of its own, a session is seen by whoever watches its venue. */
  async function join() {
    const { conference_id, session_id, venue_id } = target;
    const known = knownBroadcast.current;
    if (venue_id === undefined || known !== undefined)
      return organizerBroadcastApi.joinOrganizerConferenceSessionMedia(
        conference_id,
        session_id,
        known ?? (await findOwn()),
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
    const { hasCamera } = readSources(knownBroadcast.current);
    const forgetCamera = () => keepSources({ hasCamera: false }, knownBroadcast.current);
    await connection.connect({ join, previewId, microphone, hasCamera, forgetCamera });
    // The sound need not wait for it.
    if (hasCamera) void setCameraEnabled(true);
  }

  /** What is turned off is kept at once, since it may take long to stop; what is turned on, only once it is. */
  async function setCameraEnabled(isOn: boolean): Promise<void> {
    if (!isOn) keepSources({ hasCamera: false }, knownBroadcast.current);
    const isDone = await connection.setCameraEnabled(isOn);
    if (isOn) keepSources({ hasCamera: isDone }, knownBroadcast.current);
  }

  const isLive = state.status === 'connected' || state.status === 'reconnecting';
  return { ...state, ...connection, setCameraEnabled, isLive, start };
}

export type PublisherMedia = ReturnType<typeof usePublisherMedia>;
