import { createContext, useContext, useEffect } from 'react';

/** Where the replay stands, for the transcript that follows it. */
export interface PlaybackPosition {
  /** From the start of the broadcast; null while no player tells. */
  positionMs: number | null;
  playing: boolean;
  /** Rises with every seek. */
  seekVersion: number;
}

interface PlaybackControl {
  report: (positionMs: number | null, playing: boolean) => void;
  seek: () => void;
}

export const unknownPosition: PlaybackPosition = {
  positionMs: null,
  playing: false,
  seekVersion: 0,
};

export const PlaybackPositionContext = createContext(unknownPosition);
export const PlaybackReportContext = createContext<PlaybackControl>({ report() {}, seek() {} });

export const usePlaybackPosition = (): PlaybackPosition => useContext(PlaybackPositionContext);

/** For a player: tells where it stands, and gives what it calls before each seek. */
export function usePlaybackReport(positionMs: number | null, playing: boolean): () => void {
  const { report, seek } = useContext(PlaybackReportContext);
  useEffect(() => report(positionMs, playing), [report, positionMs, playing]);
  useEffect(() => () => report(null, false), [report]);
  return seek;
}
