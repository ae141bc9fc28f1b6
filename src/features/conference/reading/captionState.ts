import { createContext, useContext } from 'react';
import type { CaptionCue } from '../captions.ts';

interface Captions {
  /** There is something to show. */
  available: boolean;
  enabled: boolean;
  toggle: () => void;
  /** Those of a long session take a while to make, so that nobody should ask before a video plays. */
  readCues: () => readonly CaptionCue[];
}

export const CaptionContext = createContext<Captions>({
  available: false,
  enabled: false,
  toggle() {},
  readCues: () => [],
});

export const useCaptions = (): Captions => useContext(CaptionContext);
