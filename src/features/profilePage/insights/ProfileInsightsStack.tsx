/*
 * Stacks the recall section above the card with the recent insights. The state of the recall
 * decides what its section holds: a spinner, a failure message, up to two memories, or nothing, in
 * which case the section and its heading disappear. All props that don't concern the recall are
 * passed on unchanged to RecentInsightsCard, so the insights are shown whatever the recall does.
 */
import type { ReactNode } from 'react';
import { Link } from 'react-router';
import type { RecentInsight } from '#features/profile/recentInsight.ts';
import type { TemporalRecall, TemporalRecallItem } from '#features/profile/temporalRecall.ts';
import { dateOfIsoDayKey } from '#i18n/isoDayKey.ts';
import { currentLocale } from '#i18n/languages.ts';
import { useTranslation } from '#i18n/texts.ts';
import { appRoutes } from '#routing/paths.ts';
import { Spinner } from '#ui/base/Spinner.tsx';
import {
  ArrowUpRightIcon,
  CalendarDaysIcon,
  CalendarHeartIcon,
  HistoryIcon,
} from '#ui/icons/icons.ts';
import { LoadFailedView } from '#ui/status/LoadFailedView.tsx';
import { type InsightsStatus, RecentInsightsCard } from './RecentInsightsCard.tsx';

/**
 * Writes out a day in the current language. If the key can't be turned into a date, the key itself
 * is shown.
 */
function dayText(day: string): string {
  const date = dateOfIsoDayKey(day);
  const fields = { year: 'numeric', month: 'long', day: 'numeric' } as const;
  return date ? date.toLocaleDateString(currentLocale(), fields) : day;
}

/**
 * Builds the link to the transcript of a moment in the timeline. With the id 7 and a start of
 * 1500, the query is id=7&tab=transcript&start_ms=1500.
 */
function playbackPath({ moment_id, start_ms }: NonNullable<TemporalRecallItem['playback']>) {
  const query = new URLSearchParams({ id: String(moment_id), tab: 'transcript' });
  // Left out when the start is missing or 0.
  if (start_ms) query.set('start_ms', String(start_ms));
  return `${appRoutes.timeline}?${query}`;
}

/** Shows a memory of an earlier day. */
function RecallCard({ item }: { item: TemporalRecallItem }) {
  const { t } = useTranslation();
  const { scope, occurred_on, headline, comparison, playback } = item;
  // Scopes that end in "year" get the heart icon, and all others the calendar with days.
  const ScopeIcon = scope.endsWith('year') ? CalendarHeartIcon : CalendarDaysIcon;
  return (
    <article className="vl-recall">
      <span className="grid size-9 flex-none place-items-center rounded-md bg-plum/10 text-plum">
        <ScopeIcon size={18} />
      </span>
      <div className="grid min-w-0 content-start gap-1">
        <p className="text-xs text-muted">
          {t(`profile.temporalRecallScopes.${scope}`)} · {dayText(occurred_on)}
        </p>
        <h3 className="font-semibold">{headline}</h3>
        {comparison && <p className="text-muted">{comparison}</p>}
        {playback && (
          <Link className="vl-recall__play" to={playbackPath(playback)}>
            {t('profile.temporalRecallPlayback')}
            <ArrowUpRightIcon size={13} />
          </Link>
        )}
      </div>
    </article>
  );
}

export type RecallState = 'idle' | TemporalRecall['state'];

interface ProfileInsightsStackProps {
  recall?: TemporalRecall | null;
  recallState: RecallState;
  recallError?: unknown;
  /**
   * Without this, a failed recall is shown as plain text with no way to retry.
   */
  onRecallRetry?: () => void;
  cards: readonly RecentInsight[];
  recentLoading: boolean;
  status?: InsightsStatus;
  onRetry?: () => void;
}

/** Shows memories of earlier days, and below them the latest insights. */
export function ProfileInsightsStack({
  recall,
  recallState,
  recallError,
  onRecallRetry,
  ...insights
}: ProfileInsightsStackProps) {
  const { t } = useTranslation();
  // Takes the first monthly and the first yearly memory, in this order. The list is empty while
  // there is no recall.
  const items = [...(recall?.monthly.slice(0, 1) ?? []), ...(recall?.yearly.slice(0, 1) ?? [])];

  // Checks the state before the items, so memories that are already known stay hidden while the
  // state is "refreshing" or "failed".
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
    // Covers "idle" as well as a recall that is ready but has no memories.
    if (recallState !== 'ready' || items.length === 0) return null;
    return (
      <div className="grid gap-3 sm:grid-cols-2">
        {items.map((item) => (
          <RecallCard key={item.recall_id} item={item} />
        ))}
      </div>
    );
  }

  // Called as a function rather than rendered as a component, because the result must be tested
  // for null. An element would be truthy even if it rendered nothing, and the heading would stand
  // above an empty section.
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
