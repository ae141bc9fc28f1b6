import type { ConferenceMediaAccessRecord } from '#models/conferences/mediaAccess.ts';
import { PushUnsupportedError } from '../mediaErrors.ts';
import { joinRoom } from './joinRoom.ts';
import { expectRole, type JoinMedia, type MediaAttempt, mediaAttempts } from './mediaAttempts.ts';
import type { ConferenceMediaState } from './mediaState.ts';

/** Those that a viewer's player can play. */
export const playableEndpoints = ({ cdn_live }: ConferenceMediaAccessRecord) =>
  (cdn_live?.play_endpoints ?? []).filter(({ protocol }) => /^(flv|hls)$/.test(protocol));

/** Connects a viewer to the live media of a session, by whichever way the service offers. */
export function viewerConnection(report: (state: ConferenceMediaState) => void) {
  const attempts = mediaAttempts(report);
  /** Of the room, while there is one. */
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

    /** Lets a room be heard, after the viewer has pressed something. */
    startAudio: async (): Promise<void> => startAudio?.(),
  };
}
