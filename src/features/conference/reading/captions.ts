import { createContext, useContext } from 'react';

/** A line of subtitles, in milliseconds from the start of the broadcast. */
export interface CaptionCue {
  id: string;
  startMs: number;
  endMs: number;
  text: string;
}

interface Captions {
  cues: readonly CaptionCue[];
  enabled: boolean;
  toggle: () => void;
}

export const CaptionContext = createContext<Captions>({ cues: [], enabled: false, toggle() {} });

export const useCaptions = (): Captions => useContext(CaptionContext);
