import type { RecallPlayback as RecallPlaybackMessage } from '#schema/vorlane/profile/v1/playback_pb.ts';
import { toSafeInteger } from '#transport/calls/replyChecks.ts';

/** The part of a recording that the user can play beside an insight or a memory. */
export interface RecallPlayback {
  moment_id: number;
  asset_id?: number;
  start_ms: number;
  duration_ms: number;
}

export const mapPlayback = (playback?: RecallPlaybackMessage): RecallPlayback | undefined =>
  playback?.momentId
    ? {
        moment_id: toSafeInteger(playback.momentId, 'id'),
        asset_id: toSafeInteger(playback.assetId, 'id') || undefined,
        start_ms: playback.startMs,
        duration_ms: Math.max(0, playback.endMs - playback.startMs),
      }
    : undefined;
