import { useEffect, useRef } from 'react';
import { useConferencePlaybackControl } from '../playback/playbackControl.ts';
import type { ConferenceAudioFeed } from './mediaFeeds.ts';

/**
 * Plays a room's track in a media element. The element follows the buttons of the `ConferencePlaybackGuard` around it.
 */
export function useAttachedTrack<Element extends HTMLMediaElement>({
  track,
}: Pick<ConferenceAudioFeed, 'track'>) {
  const elementRef = useRef<Element>(null);
  const control = useConferencePlaybackControl(elementRef);
  const play = control?.play;
  useEffect(() => {
    const element = elementRef.current!;
    track.attach(element);
    play?.(element);
    return () => void track.detach(element);
  }, [track, play]);
  return { elementRef, control };
}
