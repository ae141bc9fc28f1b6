import { useEffect, useRef } from 'react';
import { useConferencePlaybackControl } from '../playback/playbackControl.ts';
import type { ConferenceAudioFeed } from './mediaFeeds.ts';

/** Plays a track of a media room in a media element. The buttons of the live view control the element. */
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
