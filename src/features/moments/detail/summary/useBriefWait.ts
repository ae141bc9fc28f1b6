import { useCallback, useEffect, useState } from 'react';

/** Whether the summary waits for its picture, so that nothing jumps when that arrives. */
export function useBriefWait(runId: string | undefined, hasSummary: boolean) {
  const [readyRun, setReadyRun] = useState<string>();
  const [settledRun, setSettledRun] = useState<string>();

  useEffect(() => {
    if (readyRun === undefined) return undefined;
    // The card is painted in the frame after it was drawn.
    let frame = requestAnimationFrame(() => {
      frame = requestAnimationFrame(() => setSettledRun(readyRun));
    });
    return () => cancelAnimationFrame(frame);
  }, [readyRun]);

  const onBriefReadyChange = useCallback(
    (ready: boolean) => {
      setReadyRun(ready ? runId : undefined);
      if (!ready) setSettledRun(undefined);
    },
    [runId],
  );
  const waitingForBrief =
    hasSummary && runId !== undefined && (readyRun !== runId || settledRun !== runId);
  return { waitingForBrief, onBriefReadyChange };
}
