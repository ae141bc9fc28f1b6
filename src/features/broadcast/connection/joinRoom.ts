import type { Room } from 'livekit-client';
import { abortError } from '#base/abortable.ts';
import type { ConferenceMediaAccessRecord } from '#models/conferences/mediaAccess.ts';
import { PushUnsupportedError } from '../mediaErrors.ts';
import type { MediaAttempt } from './mediaAttempts.ts';
import { readRoomMedia } from './roomMedia.ts';

interface RoomListener extends MediaAttempt {
  /** Set for the organizer, who also sees their own pictures. */
  isPublisher?: boolean;
  /** Called when a participant joins or leaves, or a track changes. */
  onMedia?: (room: Room) => void;
}

/** Removes all listeners of a room and disconnects. Ignores errors. */
export async function leaveRoom(room: Room): Promise<void> {
  room.removeAllListeners();
  await room.disconnect().catch(() => {});
}

/** Joins a media room. Leaves it when the attempt is aborted. */
export async function joinRoom(
  { server_url, room_name, access_token }: NonNullable<ConferenceMediaAccessRecord['livekit']>,
  { signal, change, end, isPublisher = false, onMedia }: RoomListener,
): Promise<Room> {
  const { isBrowserSupported, Room, RoomEvent, TrackEvent, VideoPresets } =
    await import('livekit-client');
  if (signal.aborted) throw abortError(signal);
  if (!isBrowserSupported()) throw new PushUnsupportedError();
  const room = new Room({
    adaptiveStream: true,
    dynacast: isPublisher,
    videoCaptureDefaults: { resolution: VideoPresets.h720.resolution },
  });

  function refresh(): void {
    change(readRoomMedia(room, isPublisher));
    onMedia?.(room);
  }

  const mediaEvents = [
    RoomEvent.TrackSubscribed,
    RoomEvent.TrackPublished,
    RoomEvent.TrackUnpublished,
    RoomEvent.TrackMuted,
    RoomEvent.TrackUnmuted,
    RoomEvent.LocalTrackUnpublished,
    RoomEvent.ParticipantConnected,
    RoomEvent.ParticipantDisconnected,
    RoomEvent.AudioPlaybackStatusChanged,
  ] as const;
  for (const event of mediaEvents) room.on(event, refresh);
  room
    .on(RoomEvent.LocalTrackPublished, ({ track }) => {
      // The library sends a camera again by itself, for example after a phone call.
      track?.on(TrackEvent.UpstreamResumed, refresh);
      refresh();
    })
    .on(RoomEvent.TrackUnsubscribed, (track) => {
      track.detach();
      refresh();
    })
    .on(RoomEvent.Reconnecting, () => change({ status: 'reconnecting' }))
    .on(RoomEvent.Reconnected, () => {
      change({ status: 'connected', error: undefined, errorKind: undefined });
      refresh();
    });
  signal.addEventListener('abort', () => void leaveRoom(room), { once: true });
  try {
    await room.connect(server_url, access_token, { autoSubscribe: true });
    signal.throwIfAborted();
    // Listen only after joining, because a failed attempt fires this event, too.
    room.on(RoomEvent.Disconnected, () => end({ status: 'error', errorKind: 'disconnected' }));
    if (room.name !== room_name)
      throw new Error('conference media room does not match the issued capability');
  } catch (failure) {
    await leaveRoom(room);
    throw failure;
  }
  change({ status: 'connected', transport: 'livekit', error: undefined, errorKind: undefined });
  refresh();
  return room;
}
