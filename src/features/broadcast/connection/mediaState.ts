import type { ConferenceCdnEndpoint } from '#models/conferences/mediaAccess.ts';
import type { ConferencePushSources } from '../push/pushPublisher.ts';
import type { ConferenceAudioFeed, ConferenceVideoFeed } from '../feeds/mediaFeeds.ts';

export type ConferenceMediaErrorKind = 'unsupported' | 'device' | 'connection' | 'disconnected';

/** "volcengine" sends to a streaming service, "cdn" plays from it, and in a "livekit" room people meet. */
export type ConferenceMediaTransport = 'volcengine' | 'cdn' | 'livekit';

/** Where a connection to the live media stands, and what there is to see and hear. */
export interface ConferenceMediaState extends ConferencePushSources {
  status: 'idle' | 'connecting' | 'connected' | 'reconnecting' | 'error';
  error?: unknown;
  errorKind?: ConferenceMediaErrorKind;
  transport?: ConferenceMediaTransport;
  /** Of a stream that a player plays; empty in a room. */
  playbackEndpoints: ConferenceCdnEndpoint[];
  /** When the endpoints stop working. */
  playbackExpiresAt?: string;
  videos: ConferenceVideoFeed[];
  audios: ConferenceAudioFeed[];
  /** The room may be heard without a press of the viewer. */
  canPlaybackAudio: boolean;
  /** What of the organizer is being turned on or off. */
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
