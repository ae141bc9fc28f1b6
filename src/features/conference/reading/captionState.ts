import { createContext, useContext } from 'react';
import type { CaptionCue } from '../captions.ts';

interface Captions {
  /** Whether the replay has subtitles. */
  available: boolean;
  enabled: boolean;
  toggle: () => void;
  /** Returns the subtitles. The first call is slow for a long session, so call this only when a video plays. */
  readCues: () => readonly CaptionCue[];
}

export const CaptionContext = createContext<Captions>({
  available: false,
  enabled: false,
  toggle() {},
  readCues: () => [],
});

export const useCaptions = (): Captions => useContext(CaptionContext);
