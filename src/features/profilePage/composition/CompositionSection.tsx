import { useState } from 'react';
import { deviceTimeZone } from '#i18n/deviceTimeZone.ts';
import { useRevalidation } from '#ui/environment/revalidateOnReturn.ts';
import { useToday } from '#ui/environment/newDay.ts';
import { useLoaded } from '#ui/status/useLoaded.ts';
import { insightsApi } from '#features/profile/api.ts';
import type { ConversationFunction } from '#features/profile/conversationComposition.ts';
import { ConversationCompositionCard } from './ConversationCompositionCard.tsx';
import { currentMonthKey } from './monthKey.ts';

/** The user's conversations month by month. */
export function CompositionSection({ onRecord }: { onRecord?: () => void }) {
  useToday();
  /** Without one it is the current month, also when that changes. */
  const [chosen, choose] = useState<string>();
  const month = chosen ?? currentMonthKey();
  const [selected, select] = useState<ConversationFunction>('information_organization');
  const { value, loading, error, reload, refresh } = useLoaded(month, () =>
    insightsApi.getConversationComposition({ month, time_zone: deviceTimeZone() }),
  );
  useRevalidation(refresh);
  // The month before stays until the new one is there, or cannot be read.
  const [last, setLast] = useState({ month: '', value });
  if (error !== undefined && value === undefined && last.value !== undefined)
    setLast({ month: '', value });
  if (value !== undefined && value !== last.value) {
    setLast({ month, value });
    const shares = value?.function_shares ?? [];
    const largest = Math.max(...shares.map(({ percent }) => percent));
    const main = shares.find(({ percent }) => percent === largest);
    // What the user looks at in a month stays, though more is said in it.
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
