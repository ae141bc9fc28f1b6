import type {
  ConferenceCdnEndpoint,
  ConferenceMediaAccessRecord,
} from '#records/conferences/mediaAccess.ts';
import type { ConferenceAudioFeed, ConferenceVideoFeed } from '../feeds/mediaFeeds.ts';
import { joinRoom } from './joinRoom.ts';
import { UnsupportedMediaError } from './unsupportedMedia.ts';

export type ConferenceMediaErrorKind = 'unsupported' | 'connection' | 'disconnected';

/** Where a viewer's connection to the live media stands, and what there is to see and hear. */
export interface ConferenceMediaState {
  status: 'idle' | 'connecting' | 'connected' | 'reconnecting' | 'error';
  error?: unknown;
  errorKind?: ConferenceMediaErrorKind;
  /** Of a stream that a player plays; empty in a room. */
  playbackEndpoints: ConferenceCdnEndpoint[];
  /** When the endpoints stop working. */
  playbackExpiresAt?: string;
  videos: ConferenceVideoFeed[];
  audios: ConferenceAudioFeed[];
}

export const idleMedia: ConferenceMediaState = {
  status: 'idle',
  playbackEndpoints: [],
  videos: [],
  audios: [],
};

/** Those that a viewer's player can play. */
export const playableEndpoints = ({ cdn_live }: ConferenceMediaAccessRecord) =>
  (cdn_live?.play_endpoints ?? []).filter(({ protocol }) => /^(flv|hls)$/.test(protocol));

/** Asks the service for a way to the media. */
export type JoinMedia = () => Promise<ConferenceMediaAccessRecord>;

/** Connects a viewer to the live media of a session, by whichever way the service offers. */
export function mediaConnection(report: (state: ConferenceMediaState) => void) {
  let state = idleMedia;
  let attempt: AbortController | undefined;
  /** Of the room, while there is one. */
  let startAudio: (() => Promise<void>) | undefined;

  const become = (next: ConferenceMediaState) => report((state = next));
  const change = (patch: Partial<ConferenceMediaState>) => become({ ...state, ...patch });

  function end(last: ConferenceMediaState): void {
    attempt?.abort();
    attempt = undefined;
    startAudio = undefined;
    become(last);
  }

  async function enter(join: JoinMedia, signal: AbortSignal): Promise<void> {
    const access = await join();
    if (signal.aborted) return;
    if (access.can_publish)
      throw new Error('conference media permission does not match the requested role');
    const playbackEndpoints = playableEndpoints(access);
    if (playbackEndpoints.length > 0) {
      const { expires_at: playbackExpiresAt } = access;
      change({ status: 'connected', playbackEndpoints, playbackExpiresAt });
      return;
    }
    if (!access.livekit) throw new UnsupportedMediaError();
    startAudio = await joinRoom(access.livekit, {
      signal,
      onMedia: change,
      onReconnecting: () => change({ status: 'reconnecting' }),
      onReconnected: () => change({ status: 'connected' }),
      onDisconnected: () => end({ ...idleMedia, status: 'error', errorKind: 'disconnected' }),
    });
    change({ status: 'connected' });
  }

  return {
    /** Does nothing while there is a connection, or one is being made. */
    async connect(join: JoinMedia): Promise<void> {
      if (attempt) return;
      attempt = new AbortController();
      const { signal } = attempt;
      become({ ...idleMedia, status: 'connecting' });
      try {
        await enter(join, signal);
      } catch (error) {
        if (signal.aborted) return;
        const errorKind = error instanceof UnsupportedMediaError ? 'unsupported' : 'connection';
        end({ ...idleMedia, status: 'error', error, errorKind });
      }
    },

    disconnect: () => end(idleMedia),

    /** Lets a room be heard, after the viewer has pressed something. */
    startAudio: async (): Promise<void> => startAudio?.(),
  };
}
