import { useEffect, useState } from 'react';
import { Skeleton } from '#ui/status/Skeleton.tsx';
import { ProfileInsightsStack } from './ProfileInsightsStack.tsx';
import { type ShownInsights, watchRecentInsights } from './watchRecentInsights.ts';
import { type ShownRecall, watchTemporalRecall } from './watchTemporalRecall.ts';

/** What the service noticed lately and what today brings to mind, kept fresh while the page is seen. */
export function ProfileInsightsSection() {
  const [insights, setInsights] = useState<ShownInsights>();
  const [recall, setRecall] = useState<ShownRecall>({ state: 'idle' });
  const [isRecallKnown, setRecallKnown] = useState(false);
  const [insightTries, setInsightTries] = useState(0);
  const [recallTries, setRecallTries] = useState(0);
  useEffect(() => watchRecentInsights(setInsights), [insightTries]);
  useEffect(
    () =>
      watchTemporalRecall((shown) => {
        setRecall(shown);
        if (shown.state !== 'idle') setRecallKnown(true);
      }),
    [recallTries],
  );
  function readInsightsAgain(): void {
    setInsights(undefined);
    setInsightTries(insightTries + 1);
  }
  // The recall stands above the insights, and would push them down if it came later.
  if (!isRecallKnown) return <Skeleton variant="rows" />;
  return (
    <ProfileInsightsStack
      recall={recall.recall}
      recallState={recall.state}
      recallError={recall.error}
      onRecallRetry={() => setRecallTries(recallTries + 1)}
      cards={insights?.cards ?? []}
      recentLoading={!insights}
      status={insights?.status}
      onRetry={readInsightsAgain}
    />
  );
}
