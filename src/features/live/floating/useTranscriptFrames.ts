import { useCallback, useEffect, useState } from 'react';
import { withStructuralSharing } from '#base/withStructuralSharing.ts';
import { receiveTranscriptFrames, tellMainWindow } from '#hosts/desktop/mainWindowLink.ts';
import type { TranscriptWindowAction } from '#hosts/desktop/transcriptActions.ts';
import type { TranscriptFrame } from '#hosts/desktop/transcriptFrame.ts';
import type { LiveTab } from '../panes/liveTab.ts';
import { emptyFrameContent, readFrameContent } from './frameContent.ts';

export const askMainWindow = (action: TranscriptWindowAction): void =>
  void tellMainWindow({ type: 'transcript-action', action });

/** Returns the newest state of the recording from the main window, and the pane that the user has chosen. */
export function useTranscriptFrames() {
  const [frame, setFrame] = useState<TranscriptFrame>();
  const [content, setContent] = useState(emptyFrameContent);
  const [chosen, setChosen] = useState<LiveTab>();
  useEffect(
    () =>
      receiveTranscriptFrames((next) => {
        setFrame(next);
        // Keep unchanged objects, so that they don't render again with every spoken word.
        setContent((shown) => withStructuralSharing(shown, readFrameContent(next)));
        // Only the first frame sets the pane. After that, the user decides.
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
