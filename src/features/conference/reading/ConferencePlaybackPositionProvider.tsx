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
      report: (positionMs: number | null, playing: boolean) =>
        setPosition((known) =>
          known.positionMs === positionMs && known.playing === playing
            ? known
            : { ...known, positionMs, playing },
        ),
      seek: () => setPosition((known) => ({ ...known, seekVersion: known.seekVersion + 1 })),
    }),
    [],
  );
  return (
    <PlaybackReportContext value={control}>
      <PlaybackPositionContext value={position}>{children}</PlaybackPositionContext>
    </PlaybackReportContext>
  );
}
