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

/** Returns the next mode. A user who listens to the sound stays there as long as the sound is available. */
export function nextReplayMode(
  shown: ReplayMode | undefined,
  audio: Status,
  video: Status,
): ReplayMode | undefined {
  if (shown === 'audio' && isExpected(audio)) return 'audio';
  return chooseReplayMode(audio, video);
}
