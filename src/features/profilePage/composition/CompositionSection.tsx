import { useState } from 'react';
import { deviceTimeZone } from '#texts/deviceTimeZone.ts';
import { useLoaded } from '#ui/status/useLoaded.ts';
import { insightsApi } from '#features/profile/api.ts';
import type { ConversationFunction } from '#features/profile/conversationComposition.ts';
import { ConversationCompositionCard } from './ConversationCompositionCard.tsx';
import { currentMonthKey } from './monthKey.ts';

/** The user's conversations month by month. */
export function CompositionSection({ onRecord }: { onRecord?: () => void }) {
  const [month, setMonth] = useState(currentMonthKey);
  const [selected, select] = useState<ConversationFunction>('information_organization');
  const { value, loading, error, reload } = useLoaded(month, () =>
    insightsApi.getConversationComposition({ month, time_zone: deviceTimeZone() }),
  );
  // The month before stays until the new one is there, or cannot be read.
  const [last, setLast] = useState(value);
  if (error !== undefined && value === undefined && last !== undefined) setLast(undefined);
  if (value !== undefined && value !== last) {
    setLast(value);
    const shares = value?.function_shares ?? [];
    const largest = Math.max(...shares.map(({ percent }) => percent));
    const main = shares.find(({ percent }) => percent === largest);
    if (main) select(main.function);
  }
  return (
    <ConversationCompositionCard
      composition={value ?? last}
      month={month}
      onMonthChange={setMonth}
      selectedFunction={selected}
      onSelectFunction={select}
      loading={loading}
      error={error}
      onRetry={reload}
      onRecord={onRecord}
    />
  );
}
