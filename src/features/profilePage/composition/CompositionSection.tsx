import { useState } from 'react';
import { insightsApi } from '#features/profile/api.ts';
import type { ConversationFunction } from '#features/profile/conversationComposition.ts';
import { deviceTimeZone } from '#i18n/deviceTimeZone.ts';
import { useToday } from '#ui/environment/newDay.ts';
import { useRevalidation } from '#ui/environment/revalidateOnReturn.ts';
import { useLoaded } from '#ui/status/useLoaded.ts';
import { ConversationCompositionCard } from './ConversationCompositionCard.tsx';
import { currentMonthKey } from './monthKey.ts';

/** Shows the purposes of the user's conversations, month by month. */
export function CompositionSection({ onRecord }: { onRecord?: () => void }) {
  useToday();
  /** Undefined for the current month, so that a new month is shown as soon as it begins. */
  const [chosen, choose] = useState<string>();
  const month = chosen ?? currentMonthKey();
  const [selected, select] = useState<ConversationFunction>('information_organization');
  const { value, loading, error, reload, refresh } = useLoaded(month, () =>
    insightsApi.getConversationComposition({ month, time_zone: deviceTimeZone() }),
  );
  useRevalidation(refresh);
  // Keep showing the previous month until the new one has loaded or failed.
  const [last, setLast] = useState({ month: '', value });
  if (error !== undefined && value === undefined && last.value !== undefined)
    setLast({ month: '', value });
  if (value !== undefined && value !== last.value) {
    setLast({ month, value });
    const shares = value?.function_shares ?? [];
    const largest = Math.max(...shares.map(({ percent }) => percent));
    const main = shares.find(({ percent }) => percent === largest);
    // Select the largest share only when the month changes. A reload must not change the user's selection.
    if (main && month !== last.month) select(main.function);
  }
  return (
    <ConversationCompositionCard
      composition={value ?? last.value}
      month={month}
      onMonthChange={(next) => choose(next === currentMonthKey() ? undefined : next)}
      selectedFunction={selected}
      onSelectFunction={select}
      loading={loading}
      error={error}
      onRetry={reload}
      onRecord={onRecord}
    />
  );
}
