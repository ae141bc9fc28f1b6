import type { LocalParticipant, Participant, Room, Track } from 'livekit-client';
import type { ProgramPictures } from '../compositor/programCompositor.ts';
import type { ConferenceAudioFeed, ConferenceVideoFeed } from '../feeds/mediaFeeds.ts';
import type { ConferenceMediaState } from './mediaState.ts';

const sourceOf = (source: Track.Source): ConferenceVideoFeed['source'] =>
  source === 'camera' || source === 'screen_share' ? source : 'unknown';

const videosOf = (
  { name = '', videoTrackPublications }: Participant,
  local: boolean,
): ConferenceVideoFeed[] =>
  [...videoTrackPublications.values()].flatMap(({ trackSid, track, isMuted, source }) =>
    track
      ? {
          id: `${local ? 'local' : 'remote'}:${trackSid}`,
          track,
          local,
          muted: isMuted,
          source: sourceOf(source),
          participantName: name,
        }
      : [],
  );

const audiosOf = ({ audioTrackPublications }: Participant): ConferenceAudioFeed[] =>
  [...audioTrackPublications.values()].flatMap(({ trackSid, track }) =>
    track ? { id: `remote:${trackSid}`, track } : [],
  );

export type RoomMedia = Pick<
  ConferenceMediaState,
  'videos' | 'audios' | 'cameraEnabled' | 'screenShareEnabled' | 'canPlaybackAudio'
>;

type SeenRoom = Pick<Room, 'localParticipant' | 'remoteParticipants' | 'canPlaybackAudio'>;

/**
 * Returns the pictures and sounds in a room, in the order in which the participants joined. With `withOwn`, the
 * organizer's own pictures come first.
 */
export function readRoomMedia(room: SeenRoom, withOwn: boolean): RoomMedia {
  const { localParticipant: own, canPlaybackAudio } = room;
  const others = [...room.remoteParticipants.values()];
  return {
    videos: [
      ...(withOwn ? videosOf(own, true) : []),
      ...others.flatMap((person) => videosOf(person, false)),
    ],
    audios: others.flatMap(audiosOf),
    cameraEnabled: own.isCameraEnabled,
    screenShareEnabled: own.isScreenShareEnabled,
    canPlaybackAudio,
  };
}

const streams = new WeakMap<MediaStreamTrack, MediaStream>();

/**
 * Returns the same stream for the same picture. With a new stream, the picture would restart whenever a participant
 * joins or leaves.
 */
function streamOf(picture: MediaStreamTrack, sound?: MediaStreamTrack): MediaStream {
  const stream = streams.get(picture) ?? new MediaStream([picture]);
  streams.set(picture, stream);
  if (sound) stream.addTrack(sound);
  return stream;
}

/** Returns the pictures that the organizer shows in a room, for the program stream. */
export function roomPictures({
  trackPublications,
}: Pick<LocalParticipant, 'trackPublications'>): ProgramPictures {
  const sent = [...trackPublications.values()];
  const trackFrom = (wantedSource: `${Track.Source}`) =>
    sent.find(({ source }) => source === wantedSource)?.track?.mediaStreamTrack;
  const camera = trackFrom('camera');
  const screen = trackFrom('screen_share');
  return {
    camera: camera && streamOf(camera),
    screen: screen && streamOf(screen, trackFrom('screen_share_audio')),
  };
}
