import { useEffect, useRef, useState } from 'react';
import type { VoiceprintPcmSample } from './pcm.ts';
import { playPcm } from './playPcm.ts';

/** Lets the user hear what was recorded. */
export function useSamplePlayback(sample?: VoiceprintPcmSample) {
  const [playing, setPlaying] = useState(false);
  const stop = useRef(() => {});
  // Another sample, or none, ends the one before.
  useEffect(() => () => stop.current(), [sample]);

  function toggle(): void {
    if (playing || !sample) return stop.current();
    setPlaying(true);
    stop.current = playPcm(sample, () => setPlaying(false));
  }
  return { playing, toggle };
}
