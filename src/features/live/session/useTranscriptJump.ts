import { useCallback, useEffect, useRef, useState } from 'react';
import type { LiveTranscriptHandle } from '../transcript/useLiveTranscript.ts';

/** Leads from the summary to a line. The transcript has to be seen first, so the way ends after the next drawing. */
export function useTranscriptJump(showTranscript: () => void) {
  const transcript = useRef<LiveTranscriptHandle>(null);
  const [wanted, setWanted] = useState<{ segmentId: string }>();
  useEffect(() => {
    if (wanted) transcript.current?.jumpToSegment(wanted.segmentId);
  }, [wanted]);
  const jump = useCallback(
    (segmentId: string) => {
      showTranscript();
      setWanted({ segmentId });
    },
    [showTranscript],
  );
  return [transcript, jump] as const;
}
