/*
 * Renders the recent insights as a timeline with a filter by label, and opens the details of one
 * in a sheet. Which insight is open is read from the state of the history entry, not from
 * component state: a click navigates to the same location with a new state, and the next render
 * finds the insight by its id. The filter is component state that starts from the history entry
 * and is written back to it when the sheet opens or closes. If there are no cards, a spinner, an
 * empty state or a failure message takes the place of the list.
 */
import { useState } from 'react';
import { useLocation, useNavigate } from 'react-router';
import type { RecentInsight } from '#features/profile/recentInsight.ts';
import { formatMonthDay } from '#i18n/dates.ts';
import { useTranslation } from '#i18n/texts.ts';
import { Button } from '#ui/base/Button.tsx';
import { Spinner } from '#ui/base/Spinner.tsx';
import { EmptyState } from '#ui/common/EmptyState.tsx';
import { ChevronRightIcon, LightbulbIcon } from '#ui/icons/icons.ts';
import { InsightMetricBlock } from './InsightMetricBlock.tsx';
import { InsightSheet } from './InsightSheet.tsx';
import './insights.css';

export type InsightsStatus = 'empty' | 'unavailable';

interface RecentInsightsCardProps {
  cards: readonly RecentInsight[];
  /**
   * Matters only while there are no cards to show. A list that is already there stays visible
   * without a spinner.
   */
  recentLoading?: boolean;
  /** The reason why there are no insights. */
  status?: InsightsStatus;
  /**
   * If left out, the message for unavailable insights has no retry button.
   */
  onRetry?: () => void;
}

const tones = ['accent', 'blue', 'pink', 'warn', 'plum'];

/**
 * Lists each label once, in the order of its first appearance. Insights without a label add
 * nothing.
 */
const labelsOf = (cards: readonly RecentInsight[]): string[] => [
  ...new Set(cards.map(({ label }) => label).filter((label) => label !== undefined)),
];

/**
 * A missing or unreadable date counts as 0 and so sorts last. Without the fallback, NaN would
 * reach the comparison and make the order unreliable.
 */
const timeOf = ({ latest_evidence_at }: RecentInsight) =>
  new Date(latest_evidence_at ?? 0).getTime() || 0;

/**
 * Stored in the history entry, so that the same insight is open and the same filter is set when the user comes back.
 */
interface Remembered {
  insightId?: string;
  /**
   * The label of the chosen filter, or undefined for all insights.
   */
  insightFilter?: string;
}

/** Lists the latest insights, newest first. */
export function RecentInsightsCard({
  cards: known,
  recentLoading = false,
  status,
  onRetry,
}: RecentInsightsCardProps) {
  const { t } = useTranslation();
  const location = useLocation();
  const navigate = useNavigate();
  const remembered = (location.state ?? {}) as Remembered;
  // The remembered filter is read on the first render only. Later changes of the history entry
  // don't reset the choice.
  const [filter, setFilter] = useState(remembered.insightFilter);

  // A status hides all cards, even if some were passed. Sorting makes a copy, because the list
  // belongs to the caller.
  const cards = status ? [] : known.toSorted((one, other) => timeOf(other) - timeOf(one));
  const labels = labelsOf(cards);
  // Looks the filter up among the current labels. If its label has disappeared after an update,
  // all insights are shown instead of an empty list, and the "all" button appears pressed.
  const chosenLabel = labels.find((label) => label === filter);
  const shown = chosenLabel ? cards.filter(({ label }) => label === chosenLabel) : cards;
  // Uses the order of the labels as received, not as sorted, and ignores the filter, so choosing a
  // filter doesn't recolor the insights. With five tones, the sixth label has index 5, and 5 % 5 =
  // 0 gives it the first tone again. Insights without a label get the first tone too.
  const toneOf = ({ label }: RecentInsight) =>
    tones[label ? labelsOf(known).indexOf(label) % tones.length : 0];

  // Opens the insight with this id, or closes the sheet if called without one. The sheet searches
  // all cards rather than the filtered ones, so a filter can't close it.
  function open(insightId?: string): void {
    // Spreading the old state keeps whatever else the history entry holds.
    const state = { ...remembered, insightId, insightFilter: chosenLabel };
    // Replaces the entry instead of adding one, so opening and closing sheets doesn't lengthen the
    // way back to the previous page.
    void navigate(location, { replace: true, state });
  }

  return (
    <section className="vl-insights" aria-labelledby="recent-insights-title">
      <header className="grid gap-1">
        <h2 id="recent-insights-title" className="vl-insights__title">
          <LightbulbIcon size={18} />
          {t('profile.recentInsights')}
        </h2>
        {cards.length > 0 && (
          <p className="text-xs text-muted">
            {t('profile.insightTimelineCount', { n: cards.length })}
          </p>
        )}
      </header>
      {labels.length > 1 && (
        <fieldset className="flex flex-wrap gap-2" aria-label={t('profile.insightFilterLabel')}>
          {[undefined, ...labels].map((label) => (
            <button
              key={label ?? ''}
              type="button"
              className="vl-insight-pill"
              aria-pressed={label === chosenLabel}
              onClick={() => setFilter(label)}
            >
              {label ?? t('common.all')}
            </button>
          ))}
        </fieldset>
      )}
      {status === 'unavailable' ? (
        <EmptyState
          compact
          icon={LightbulbIcon}
          title={t('profile.insightsUnavailable')}
          action={
            onRetry && (
              <Button variant="ghost" size="sm" onClick={onRetry}>
                {t('common.retry')}
              </Button>
            )
          }
        />
      ) : (
        cards.length === 0 &&
        (recentLoading ? (
          <output className="mx-auto py-6" aria-label={t('common.loading')}>
            <Spinner size={20} />
          </output>
        ) : (
          <EmptyState compact icon={LightbulbIcon} title={t('profile.insightsEmpty')} />
        ))
      )}
      {shown.length > 0 && (
        <ol className="vl-insight-timeline">
          {shown.map((insight) => (
            <InsightItem
              key={insight.insight_id}
              insight={insight}
              tone={toneOf(insight)!}
              onOpen={() => open(insight.insight_id)}
            />
          ))}
        </ol>
      )}
      <InsightSheet
        insight={cards.find(({ insight_id }) => insight_id === remembered.insightId)}
        onClose={() => open()}
      />
    </section>
  );
}

interface InsightItemProps {
  insight: RecentInsight;
  tone: string;
  onOpen: () => void;
}

function InsightItem({ insight, tone, onOpen }: InsightItemProps) {
  const { t } = useTranslation();
  const { label, headline, body, latest_evidence_at, evidence_total, metric_evidence } = insight;
  // The list shows the first metric as a preview, while the sheet shows all of them. Undefined if
  // there are none.
  const [metric] = metric_evidence;
  // Quotes take precedence in the count, and metrics are counted only if there are no quotes. A
  // total of 0 with two metrics gives a count of 2. With neither, this is undefined and the button
  // is left out.
  const evidence =
    evidence_total > 0
      ? t('profile.insightEvidenceCount', { n: evidence_total })
      : metric && t('profile.insightMetricEvidenceCount', { n: metric_evidence.length });
  return (
    <li data-tone={tone}>
      <article className="vl-insight">
        <div className="flex items-center gap-2 text-xs text-muted">
          {label && <span className="vl-insight__label">{label}</span>}
          {formatMonthDay(latest_evidence_at)}
          <ChevronRightIcon size={14} className="ml-auto" />
        </div>
        <h3>
          <button type="button" className="vl-insight__open" onClick={onOpen}>
            {headline}
          </button>
        </h3>
        {body && <p className="text-muted">{body}</p>}
        {metric && <InsightMetricBlock evidence={metric} />}
        {evidence && (
          <button type="button" className="vl-insight__evidence" onClick={onOpen}>
            {evidence}
          </button>
        )}
      </article>
    </li>
  );
}
