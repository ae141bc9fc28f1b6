/*
 * Shows one insight in a floating sheet: its headline and body, then its metrics, then its quotes.
 * The sheet has no open state of its own. It is open as long as the caller passes an insight, and
 * the caller must take the insight away in onClose to close it.
 */
import { Link } from 'react-router';
import type { RecentInsight, RecentInsightEvidence } from '#features/profile/recentInsight.ts';
import { ClampedText } from '#features/summary/text/ClampedText.tsx';
import { formatMonthDay } from '#i18n/dates.ts';
import { useTranslation } from '#i18n/texts.ts';
import { profileReferencePath } from '#models/evidence/profileReferencePath.ts';
import { appRoutes } from '#routing/paths.ts';
import { ArrowUpRightIcon } from '#ui/icons/icons.ts';
import { FloatingSheet } from '#ui/sheet/FloatingSheet.tsx';
import { cleanEvidenceQuote } from './evidenceQuote.ts';
import { InsightMetricBlock } from './InsightMetricBlock.tsx';

/** Shows a quote on which an insight is based, with a link to its source. */
function InsightQuoteBlock({ evidence }: { evidence: RecentInsightEvidence }) {
  const { t } = useTranslation();
  const { title, text } = cleanEvidenceQuote(evidence.quote);
  // Passes the first line of the cleaned text. Splitting an empty text still gives one empty
  // string, so this is never undefined.
  const path = profileReferencePath(evidence, text.split('\n')[0]);
  // Ends up as false for attributions other than these two, and the filter below then drops it
  // from the line.
  const attribution =
    evidence.attribution === 'other'
      ? t('profile.insightAttributionOther')
      : evidence.attribution === 'authoritative_event' && t('profile.insightAttributionEvent');
  const details = [
    formatMonthDay(evidence.occurred_at),
    title || evidence.context_label,
    attribution,
  ];
  const source = t(`chat.referenceSource.${evidence.source}`);
  // Never empty because of the brackets, so whether to show the quote is decided by the text.
  const quoted = `「${text}」`;
  return (
    <div className="grid gap-1.5 rounded-md border border-line p-3">
      {text && (
        <ClampedText text={quoted} lines={3} className="whitespace-pre-line">
          {quoted}
        </ClampedText>
      )}
      <p className="vl-insight-quote__source">
        {path ? (
          <Link to={path} state={{ returnTo: appRoutes.profile }}>
            {source} · {t('profile.insightOpenSource')}
            <ArrowUpRightIcon size={13} />
          </Link>
        ) : (
          <span>{source}</span>
        )}
        <span>{details.filter(Boolean).join(' · ')}</span>
      </p>
    </div>
  );
}

interface InsightSheetProps {
  /** Undefined while the dialog is closed. */
  insight?: RecentInsight;
  /**
   * Has to clear the insight, because the sheet stays open while one is passed.
   */
  onClose: () => void;
}

/** Shows an insight with all its evidence. */
export function InsightSheet({ insight, onClose }: InsightSheetProps) {
  const { t } = useTranslation();
  // A missing label or an empty date is dropped, so no separator is left over. If neither remains,
  // as for an insight without both, the title falls back to the general heading.
  const details = [insight?.label, formatMonthDay(insight?.latest_evidence_at)].filter(Boolean);
  return (
    <FloatingSheet
      open={insight !== undefined}
      onClose={onClose}
      title={details.join(' · ') || t('profile.recentInsights')}
      width={560}
    >
      {insight && <InsightDetail insight={insight} />}
    </FloatingSheet>
  );
}

/**
 * Kept apart from the sheet so that it is rendered only with an insight and can read its fields
 * without checks.
 */
function InsightDetail({ insight }: { insight: RecentInsight }) {
  const { t } = useTranslation();
  const { headline, body, evidence, metric_evidence: metrics } = insight;
  // Counts both kinds of evidence: two quotes and one metric give 3 in the heading. At 0 the whole
  // section is left out, including its heading.
  const total = evidence.length + metrics.length;
  return (
    <div className="grid gap-4 wrap-anywhere">
      <h3 className="text-lg font-semibold text-balance">{headline}</h3>
      {body && <p className="text-muted">{body}</p>}
      {total > 0 && (
        <section className="grid gap-3">
          <h4 className="font-semibold">{t('profile.insightEvidenceTitle', { n: total })}</h4>
          {metrics.map((metric) => (
            <InsightMetricBlock key={metric.evidence_id} evidence={metric} />
          ))}
          {evidence.map((quote) => (
            <InsightQuoteBlock key={quote.evidence_id} evidence={quote} />
          ))}
        </section>
      )}
    </div>
  );
}
