import { conferenceApi } from '#models/conferences/api.ts';
import type { ConferenceReplayKind } from '#models/conferences/broadcast.ts';

/** What reads the addresses of a broadcast's sound and picture; without a broadcast there are none. */
export function replayLoaders(slug: string, sessionId: number, broadcastId: number) {
  const load = (kind: ConferenceReplayKind) => async () => {
    if (broadcastId <= 0) throw new Error('Conference replay is unavailable');
    return conferenceApi.getConferenceBroadcastReplayAccess(slug, sessionId, broadcastId, kind);
  };
  return { loadAudio: load('audio'), loadVideo: load('video') };
}
