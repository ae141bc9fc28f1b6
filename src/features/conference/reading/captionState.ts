import { createContext, useContext } from 'react';
import type { CaptionCue } from '../captions.ts';

interface Captions {
  cues: readonly CaptionCue[];
  enabled: boolean;
  toggle: () => void;
}

export const CaptionContext = createContext<Captions>({ cues: [], enabled: false, toggle() {} });

export const useCaptions = (): Captions => useContext(CaptionContext);
