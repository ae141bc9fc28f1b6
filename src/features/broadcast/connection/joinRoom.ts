import type { Room, Track } from 'livekit-client';
import { abortError } from '#base/abortable.ts';
import type { ConferenceMediaAccessRecord } from '#records/conferences/mediaAccess.ts';
import type { ConferenceAudioFeed, ConferenceVideoFeed } from '../feeds/mediaFeeds.ts';
import { UnsupportedMediaError } from './unsupportedMedia.ts';

interface RoomMedia {
  videos: ConferenceVideoFeed[];
  audios: ConferenceAudioFeed[];
}

interface RoomListener {
  /** Leaves the room. */
  signal: AbortSignal;
  /** Somebody came or went, or shows something else. */
  onMedia: (media: RoomMedia) => void;
  onReconnecting: () => void;
  onReconnected: () => void;
  onDisconnected: () => void;
}

const sourceOf = (source: Track.Source): ConferenceVideoFeed['source'] =>
  source === 'camera' || source === 'screen_share' ? source : 'unknown';

/** What the others in a room send, in the order in which they came. */
export function readRoomMedia({ remoteParticipants }: Pick<Room, 'remoteParticipants'>): RoomMedia {
  const people = [...remoteParticipants.values()];
  return {
    videos: people.flatMap(({ name = '', videoTrackPublications }) =>
      [...videoTrackPublications.values()].flatMap(({ trackSid, track, isMuted, source }) =>
        track
          ? {
              id: `remote:${trackSid}`,
              track,
              local: false,
              muted: isMuted,
              source: sourceOf(source),
              participantName: name,
            }
          : [],
      ),
    ),
    audios: people.flatMap(({ audioTrackPublications }) =>
      [...audioTrackPublications.values()].flatMap(({ trackSid, track }) =>
        track ? { id: `remote:${trackSid}`, track } : [],
      ),
    ),
  };
}

/** Joins a media room to see and hear it until the signal ends that. Gives what lets it be heard after a press. */
export async function joinRoom(
  { server_url, room_name, access_token }: NonNullable<ConferenceMediaAccessRecord['livekit']>,
  { signal, onMedia, onReconnecting, onReconnected, onDisconnected }: RoomListener,
): Promise<() => Promise<void>> {
  const { isBrowserSupported, Room, RoomEvent } = await import('livekit-client');
  if (signal.aborted) throw abortError(signal);
  if (!isBrowserSupported()) throw new UnsupportedMediaError();
  const room = new Room({ adaptiveStream: true });
  const refresh = () => onMedia(readRoomMedia(room));

  async function leave(): Promise<void> {
    room.removeAllListeners();
    await room.disconnect();
  }

  const mediaEvents = [
    RoomEvent.TrackSubscribed,
    RoomEvent.TrackPublished,
    RoomEvent.TrackUnpublished,
    RoomEvent.TrackMuted,
    RoomEvent.TrackUnmuted,
    RoomEvent.ParticipantConnected,
    RoomEvent.ParticipantDisconnected,
  ] as const;
  for (const event of mediaEvents) room.on(event, refresh);
  room
    .on(RoomEvent.TrackUnsubscribed, (track) => {
      track.detach();
      refresh();
    })
    .on(RoomEvent.Reconnecting, onReconnecting)
    .on(RoomEvent.Reconnected, () => {
      onReconnected();
      refresh();
    });
  signal.addEventListener('abort', () => void leave(), { once: true });
  try {
    await room.connect(server_url, access_token, { autoSubscribe: true });
    // A room that could not be joined says so, too, but not why.
    room.on(RoomEvent.Disconnected, onDisconnected);
    if (room.name !== room_name)
      throw new Error('conference media room does not match the issued capability');
  } catch (failure) {
    await leave();
    throw failure;
  }
  signal.throwIfAborted();
  refresh();
  return () => room.startAudio();
}
