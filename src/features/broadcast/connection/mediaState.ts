import type { ConferenceCdnEndpoint } from '#models/conferences/mediaAccess.ts';
import type { ConferenceAudioFeed, ConferenceVideoFeed } from '../feeds/mediaFeeds.ts';
import type { ConferencePushSources } from '../push/pushConnection.ts';

export type ConferenceMediaErrorKind = 'unsupported' | 'device' | 'connection' | 'disconnected';

/**
 * How the media are sent: `volcengine` pushes them to a streaming service, `cdn` plays them from there, and `livekit`
 * is a room in which all participants meet.
 */
export type ConferenceMediaTransport = 'volcengine' | 'cdn' | 'livekit';

/** The state of a connection to the live media, with the pictures and sounds that can be played. */
export interface ConferenceMediaState extends ConferencePushSources {
  status: 'idle' | 'connecting' | 'connected' | 'reconnecting' | 'error';
  error?: unknown;
  errorKind?: ConferenceMediaErrorKind;
  transport?: ConferenceMediaTransport;
  /** Addresses from which a player plays the stream. Empty if the media come from a room. */
  playbackEndpoints: ConferenceCdnEndpoint[];
  /** The time at which the endpoints stop working. */
  playbackExpiresAt?: string;
  videos: ConferenceVideoFeed[];
  audios: ConferenceAudioFeed[];
  /** Whether the browser plays the sound of the room without a click by the viewer. */
  canPlaybackAudio: boolean;
  /** The organizer's sources that are being turned on or off. */
  waiting: readonly ('camera' | 'screen')[];
}

export const idleMedia: ConferenceMediaState = {
  status: 'idle',
  playbackEndpoints: [],
  videos: [],
  audios: [],
  cameraEnabled: false,
  screenShareEnabled: false,
  canPlaybackAudio: true,
  waiting: [],
};

/** Whether there is a connection, or a lost one is being restored. */
export const isLive = ({ status }: ConferenceMediaState): boolean =>
  status === 'connected' || status === 'reconnecting';
