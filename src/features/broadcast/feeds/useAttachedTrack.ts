import { useEffect, useRef } from 'react';
import { useConferencePlaybackControl } from '../playback/playbackControl.ts';
import type { ConferenceAudioFeed } from './mediaFeeds.ts';

/** Lets a media element play a track of a room, under the control around it. */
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
