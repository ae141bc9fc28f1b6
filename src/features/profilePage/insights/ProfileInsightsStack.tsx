import type { ReactNode } from 'react';
import { useTranslation } from '#texts/texts.ts';
import { Spinner } from '#ui/base/Spinner.tsx';
import { HistoryIcon } from '#ui/icons/icons.ts';
import { LoadFailedView } from '#ui/status/LoadFailedView.tsx';
import type { RecentInsight } from '#features/profile/recentInsight.ts';
import type { TemporalRecall } from '#features/profile/temporalRecall.ts';
import { RecallCard } from './RecallCard.tsx';
import { type InsightsStatus, RecentInsightsCard } from './RecentInsightsCard.tsx';

export type RecallState = 'idle' | TemporalRecall['state'];

interface ProfileInsightsStackProps {
  recall?: TemporalRecall | null;
  recallState: RecallState;
  recallError?: unknown;
  onRecallRetry?: () => void;
  cards: readonly RecentInsight[];
  recentLoading: boolean;
  status?: InsightsStatus;
  onRetry?: () => void;
}

/** What today brings to mind, and what the service noticed lately. */
export function ProfileInsightsStack({
  recall,
  recallState,
  recallError,
  onRecallRetry,
  ...insights
}: ProfileInsightsStackProps) {
  const { t } = useTranslation();
  const items = [...(recall?.monthly.slice(0, 1) ?? []), ...(recall?.yearly.slice(0, 1) ?? [])];

  function content(): ReactNode {
    if (recallState === 'refreshing') {
      return (
        <p className="vl-recall items-center text-muted">
          <Spinner size={16} />
          {t('profile.temporalRecallPreparing')}
        </p>
      );
    }
    if (recallState === 'failed') {
      const message = t('profile.temporalRecallFailed');
      return onRecallRetry ? (
        <LoadFailedView
          variant="inline"
          message={message}
          cause={recallError}
          onRetry={onRecallRetry}
        />
      ) : (
        <p className="vl-recall text-muted">{message}</p>
      );
    }
    if (recallState !== 'ready' || items.length === 0) return null;
    return (
      <div className="grid gap-3 sm:grid-cols-2">
        {items.map((item) => (
          <RecallCard key={item.recall_id} item={item} />
        ))}
      </div>
    );
  }

  const shown = content();
  return (
    <div className="grid gap-6">
      {shown && (
        <section
          className="vl-insights"
          aria-labelledby="temporal-recall-title"
          aria-busy={recallState === 'refreshing'}
        >
          <h2 id="temporal-recall-title" className="vl-insights__title">
            <HistoryIcon size={18} />
            {t('profile.temporalRecall')}
          </h2>
          {shown}
        </section>
      )}
      <RecentInsightsCard {...insights} />
    </div>
  );
}
