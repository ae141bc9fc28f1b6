import { useCallback, useEffect, useState } from 'react';
import { withStructuralSharing } from '#base/withStructuralSharing.ts';
import { receiveTranscriptFrames, tellMainWindow } from '#hosts/desktop/mainWindowLink.ts';
import type { TranscriptWindowAction } from '#hosts/desktop/transcriptActions.ts';
import type { TranscriptFrame } from '#hosts/desktop/transcriptFrame.ts';
import type { LiveTab } from '../panes/liveTab.ts';
import { emptyFrameContent, readFrameContent } from './frameContent.ts';

export const askMainWindow = (action: TranscriptWindowAction): void =>
  void tellMainWindow({ type: 'transcript-action', action });

/** What the main window shows here, and which part of it the user looks at. */
export function useTranscriptFrames() {
  const [frame, setFrame] = useState<TranscriptFrame>();
  const [content, setContent] = useState(emptyFrameContent);
  const [chosen, setChosen] = useState<LiveTab>();
  useEffect(
    () =>
      receiveTranscriptFrames((next) => {
        setFrame(next);
        // Every word that is spoken brings a whole frame.
        setContent((shown) => withStructuralSharing(shown, readFrameContent(next)));
        // Only the first frame says where to begin: after that the user decides.
        setChosen((mode) => mode ?? next.mode);
      }),
    [],
  );
  const setMode = useCallback((mode: LiveTab) => {
    setChosen(mode);
    askMainWindow(`mode-${mode}`);
  }, []);
  return { frame, content, mode: chosen ?? 'transcript', setMode };
}
