import { useEffect, useState } from 'react';
import { receiveTranscriptFrames, tellMainWindow } from '#hosts/desktop/mainWindowLink.ts';
import type { TranscriptWindowAction } from '#hosts/desktop/transcriptActions.ts';
import type { TranscriptFrame } from '#hosts/desktop/transcriptFrame.ts';
import type { LiveTab } from '../panes/liveTab.ts';

export const askMainWindow = (action: TranscriptWindowAction): void =>
  void tellMainWindow({ type: 'transcript-action', action });

/** What the main window shows here, and which part of it the user looks at. */
export function useTranscriptFrames() {
  const [frame, setFrame] = useState<TranscriptFrame>();
  const [chosen, setChosen] = useState<LiveTab>();
  useEffect(
    () =>
      receiveTranscriptFrames((next) => {
        setFrame(next);
        // Only the first frame says where to begin: after that the user decides.
        setChosen((mode) => mode ?? next.mode);
      }),
    [],
  );
  return {
    frame,
    mode: chosen ?? 'transcript',
    setMode(mode: LiveTab): void {
      setChosen(mode);
      askMainWindow(`mode-${mode}`);
    },
  };
}
