import { createContext, useContext, useEffect } from 'react';

/** Position of the replay, which the transcript follows. */
export interface PlaybackPosition {
  /** Milliseconds from the start of the broadcast. Null if there is no player. */
  positionMs: number | null;
  playing: boolean;
  /** Increases with each seek, so that the transcript follows the replay again. */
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

/**
 * Reports the position of a player to the transcript. Returns a function that the player must call before each seek.
 */
export function usePlaybackReport(positionMs: number | null, playing: boolean): () => void {
  const { report, seek } = useContext(PlaybackReportContext);
  useEffect(() => report(positionMs, playing), [report, positionMs, playing]);
  useEffect(() => () => report(null, false), [report]);
  return seek;
}
