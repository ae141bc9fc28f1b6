import { conferenceApi } from '#models/conferences/api.ts';
import type { ConferenceReplayKind } from '#models/conferences/broadcast.ts';

/** Returns functions that request the addresses of a broadcast's sound and video. Without a broadcast, they throw. */
export function replayLoaders(slug: string, sessionId: number, broadcastId: number) {
  const load = (kind: ConferenceReplayKind) => async () => {
    if (broadcastId <= 0) throw new Error('Conference replay is unavailable');
    return conferenceApi.getConferenceBroadcastReplayAccess(slug, sessionId, broadcastId, kind);
  };
  return { loadAudio: load('audio'), loadVideo: load('video') };
}
