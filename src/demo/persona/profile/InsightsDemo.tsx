/*
 * Lets the visitor switch the insights panel between sample data and its two messages for missing
 * insights. Only the status changes; the recall and the cards are passed in every state.
 */
import { useState } from 'react';
import { ProfileInsightsStack } from '#features/profilePage/insights/ProfileInsightsStack.tsx';
import { SegmentedTabs } from '#ui/form/SegmentedTabs.tsx';
import { demoInsightCards, demoTemporalRecall } from './recallData.ts';

/**
 * The const assertion keeps the values as literals, from which the type of the status below is
 * derived.
 */
const statuses = [
  { value: 'ready', label: '有洞察' },
  { value: 'empty', label: '无洞察' },
  { value: 'unavailable', label: '暂不可用' },
] as const;

/** Shows sample insights, or the messages for missing insights. */
export function InsightsDemo() {
  const [status, setStatus] = useState<(typeof statuses)[number]['value']>('ready');
  // Held in state so that the same recall and cards survive each switch of the status.
  const [recall] = useState(demoTemporalRecall);
  const [cards] = useState(demoInsightCards);
  return (
    <>
      <SegmentedTabs label="洞察状态" value={status} tabs={statuses} onChange={setStatus} />
      <ProfileInsightsStack
        recall={recall}
        recallState="ready"
        cards={cards}
        recentLoading={false}
        status={status === 'ready' ? undefined : status}
        onRetry={() => setStatus('ready')}
      />
    </>
  );
}
