/*
 * Connects the conversation composition card to sample data. The month and the selected purpose
 * live here, and the card reports changes to both through callbacks.
 */
import { useState } from 'react';
import type { ConversationFunction } from '#features/profile/conversationComposition.ts';
import { ConversationCompositionCard } from '#features/profilePage/composition/ConversationCompositionCard.tsx';
import { currentMonthKey } from '#features/profilePage/composition/monthKey.ts';
import { useToast } from '#ui/toast/useToast.ts';
import { demoComposition } from './composition.ts';

/** Shows the purposes of this month's conversations. All other months have no data. */
export function CompositionDemo({ isEmpty }: { isEmpty: boolean }) {
  const showToast = useToast();
  const [month, setMonth] = useState(currentMonthKey);
  const [selected, select] = useState<ConversationFunction>('information_organization');
  // The current month is read again on each render, so moving to another month passes null and
  // moving back restores the sample. With isEmpty set, even the current month has no data.
  const hasData = !isEmpty && month === currentMonthKey();
  return (
    <ConversationCompositionCard
      composition={hasData ? demoComposition : null}
      month={month}
      onMonthChange={setMonth}
      selectedFunction={selected}
      onSelectFunction={select}
      onRecord={isEmpty ? () => showToast('演示：开始录音', 'info') : undefined}
    />
  );
}
