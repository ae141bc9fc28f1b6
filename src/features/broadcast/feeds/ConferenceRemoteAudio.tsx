import type { ConferenceAudioFeed } from './mediaFeeds.ts';
import { useAttachedTrack } from './useAttachedTrack.ts';

/** One voice of a media room. */
export function ConferenceRemoteAudio({ track }: Pick<ConferenceAudioFeed, 'track'>) {
  const { elementRef, control } = useAttachedTrack<HTMLAudioElement>({ track });
  // Nobody has written down yet what is said live; the transcript stands beside it.
  // oxlint-disable-next-line jsx-a11y/media-has-caption
  return <audio ref={elementRef} autoPlay={!control?.paused} muted={control?.muted ?? false} />;
}
