import { useLayoutEffect } from 'react';
import { useMomentStore } from '#features/moments/momentStore.ts';
import { hasMoments } from '#features/moments/store/state.ts';
import { useTranslation } from '#i18n/texts.ts';
import { Button } from '#ui/base/Button.tsx';
import { RefreshCwIcon } from '#ui/icons/icons.ts';
import { Skeleton } from '#ui/status/Skeleton.tsx';
import { useChatStore } from '../chatStore.ts';

interface StarterQuestionsProps {
  disabled?: boolean;
  onPick: (question: string, starterId: string) => void;
}

/** Reserves as much space as typical questions need, so that the content below doesn't move when they have loaded. */
const placeholders = ['w-35', 'w-36', 'w-44', 'w-42'].map((width) => (
  <Skeleton key={width} className={`h-8 rounded-full pointer-coarse:h-11 ${width}`} />
));

/** Suggests questions about the user's recordings. Shows nothing if there are no recordings or no questions. */
export function StarterQuestions({ disabled, onPick }: StarterQuestionsProps) {
  const { t } = useTranslation();
  const starters = useChatStore((store) => store.chatStarters);
  const loading = useChatStore((store) => store.chatStartersLoading);
  const load = useChatStore((store) => store.loadChatStarters);
  const hasRecordings = useMomentStore(hasMoments);
  // Start loading before the first paint, so that the placeholder is there from the beginning.
  useLayoutEffect(() => {
    if (hasRecordings) load().catch(() => {});
  }, [hasRecordings, load]);
  const isEmpty = starters ? starters.items.length === 0 : !loading;
  if (!hasRecordings || isEmpty) return null;
  const questions = starters?.items.map(({ id, question }) => (
    <Button
      key={id}
      variant="outline"
      size="sm"
      className="rounded-full py-1 text-sm font-normal pointer-coarse:min-h-11"
      disabled={disabled}
      onClick={() => onPick(question, id)}
    >
      {question}
    </Button>
  ));
  return (
    <div className="flex flex-wrap items-center justify-center gap-2">
      {questions ?? placeholders}
      <Button
        variant="ghost"
        size="icon-sm"
        aria-label={t('chat.otherQuestions')}
        tooltip
        loading={loading}
        onClick={() => void load(true).catch(() => {})}
      >
        <RefreshCwIcon size={15} />
      </Button>
    </div>
  );
}
