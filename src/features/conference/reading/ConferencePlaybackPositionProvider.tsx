import { type ReactNode, useMemo, useState } from 'react';
import {
  PlaybackReportContext,
  PlaybackPositionContext,
  unknownPosition,
} from './playbackPosition.ts';

/** Joins the player of a replay with the transcript below it. */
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
