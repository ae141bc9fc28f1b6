import type { ConferenceReplayStatus } from '#models/conferences/broadcast.ts';

export type ReplayMode = 'audio' | 'video';

type Status = ConferenceReplayStatus | undefined;

export const isReplayPlayable = (status: Status): boolean =>
  status === 'ready' || status === 'partial';

const isExpected = (status: Status): boolean => isReplayPlayable(status) || status === 'processing';

/** Chooses the video if it can be played, or else the sound. Returns undefined if neither is available. */
export function chooseReplayMode(audio: Status, video: Status): ReplayMode | undefined {
  if (isReplayPlayable(video)) return 'video';
  if (isExpected(audio)) return 'audio';
  return video === 'processing' ? 'video' : undefined;
}

/**
 * Returns what to play when the replay's state changes. The player doesn't switch from available sound to video by
 * itself.
 */
export function nextReplayMode(
  shown: ReplayMode | undefined,
  audio: Status,
  video: Status,
): ReplayMode | undefined {
  if (shown === 'audio' && isExpected(audio)) return 'audio';
  return chooseReplayMode(audio, video);
}
