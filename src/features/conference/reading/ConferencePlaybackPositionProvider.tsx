/*
 * Splits the replay state into two contexts: a control object that never changes, for writing, and
 * the position, for reading.
 */
import { type ReactNode, useMemo, useState } from 'react';
import {
  PlaybackReportContext,
  PlaybackPositionContext,
  unknownPosition,
} from './playbackPosition.ts';

/** Passes the position of a replay from the player to the transcript. */
export function ConferencePlaybackPositionProvider({ children }: { children: ReactNode }) {
  const [position, setPosition] = useState(unknownPosition);
  const control = useMemo(
    () => ({
      // An unchanged report returns the same object, so React skips the update.
      report: (positionMs: number | null, playing: boolean) =>
        setPosition((current) =>
          current.positionMs === positionMs && current.playing === playing
            ? current
            : { ...current, positionMs, playing },
        ),
      // Counting makes two jumps to the same position distinguishable.
      seek: () => setPosition((current) => ({ ...current, seekVersion: current.seekVersion + 1 })),
    }),
    [],
  );
  return (
    <PlaybackReportContext value={control}>
      <PlaybackPositionContext value={position}>{children}</PlaybackPositionContext>
    </PlaybackReportContext>
  );
}
