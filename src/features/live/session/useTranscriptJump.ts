import { useCallback, useEffect, useRef, useState } from 'react';
import type { LiveTranscriptHandle } from '../transcript/useLiveTranscript.ts';

/** Returns a ref for the transcript, and a function that shows the transcript and scrolls to a line. */
export function useTranscriptJump(showTranscript: () => void) {
  const transcript = useRef<LiveTranscriptHandle>(null);
  const [jumpTarget, setJumpTarget] = useState<{ segmentId: string }>();
  useEffect(() => {
    if (jumpTarget) transcript.current?.jumpToSegment(jumpTarget.segmentId);
  }, [jumpTarget]);
  const jump = useCallback(
    (segmentId: string) => {
      showTranscript();
      setJumpTarget({ segmentId });
    },
    [showTranscript],
  );
  return [transcript, jump] as const;
}
