import type { ConferenceReplayStatus } from '#models/conferences/broadcast.ts';

export type ReplayMode = 'audio' | 'video';

type Status = ConferenceReplayStatus | undefined;

export const isReplayPlayable = (status: Status): boolean =>
  status === 'ready' || status === 'partial';

const isExpected = (status: Status): boolean => isReplayPlayable(status) || status === 'processing';

/** The picture where there is one, and nothing where there is no sound either. */
export function chooseReplayMode(audio: Status, video: Status): ReplayMode | undefined {
  if (isReplayPlayable(video)) return 'video';
  if (isExpected(audio)) return 'audio';
  return video === 'processing' ? 'video' : undefined;
}

/** Stays with what is shown as long as that can go on. */
export function nextReplayMode(
  shown: ReplayMode | undefined,
  audio: Status,
  video: Status,
): ReplayMode | undefined {
  if (shown === 'audio' && isExpected(audio)) return 'audio';
  return chooseReplayMode(audio, video);
}
