import type { ConferenceAudioFeed } from './mediaFeeds.ts';
import { useAttachedTrack } from './useAttachedTrack.ts';

/** Plays the sound of one participant in a media room. */
export function ConferenceRemoteAudio({ track }: Pick<ConferenceAudioFeed, 'track'>) {
  const { elementRef, control } = useAttachedTrack<HTMLAudioElement>({ track });
  // Live sound has no captions. The transcript is shown beside the player.
  return <audio ref={elementRef} autoPlay={!control?.paused} muted={control?.muted ?? false} />;
}
