import type { ConferenceMediaAccessRecord } from '#models/conferences/mediaAccess.ts';
import { PushUnsupportedError } from '../mediaErrors.ts';
import { joinRoom } from './joinRoom.ts';
import { expectRole, type JoinMedia, type MediaAttempt, mediaAttempts } from './mediaAttempts.ts';
import type { ConferenceMediaState } from './mediaState.ts';

/** Returns the endpoints that the viewer's player can play. */
export const playableEndpoints = ({ cdn_live }: ConferenceMediaAccessRecord) =>
  (cdn_live?.play_endpoints ?? []).filter(({ protocol }) => /^(flv|hls)$/.test(protocol));

/** Connects a viewer to the live picture and sound of a session. */
export function viewerConnection(report: (state: ConferenceMediaState) => void) {
  const attempts = mediaAttempts(report);
  /** Starts the sound of the media room. Undefined if the viewer watches a stream instead. */
  let startAudio: (() => Promise<void>) | undefined;

  async function enter(join: JoinMedia, { signal, change, end }: MediaAttempt): Promise<void> {
    startAudio = undefined;
    const access = await join();
    if (signal.aborted) return;
    expectRole(access, false);
    const playbackEndpoints = playableEndpoints(access);
    if (playbackEndpoints.length > 0) {
      const { expires_at: playbackExpiresAt } = access;
      change({ status: 'connected', transport: 'cdn', playbackEndpoints, playbackExpiresAt });
      return;
    }
    if (!access.livekit) throw new PushUnsupportedError();
    const room = await joinRoom(access.livekit, { signal, change, end });
    startAudio = async () => {
      try {
        await room.startAudio();
      } catch (error) {
        change({ error, errorKind: 'device' });
        throw error;
      }
    };
  }

  return {
    connect: (join: JoinMedia): Promise<void> => attempts.begin((attempt) => enter(join, attempt)),

    disconnect: (): void => attempts.end(),

    /** Starts the sound of a room. Browsers allow this only after the viewer has clicked. */
    startAudio: async (): Promise<void> => startAudio?.(),
  };
}
