import { formatMonthDay } from '#texts/dates.ts';
import { useTranslation } from '#texts/texts.ts';
import { FloatingSheet } from '#ui/sheet/FloatingSheet.tsx';
import type { RecentInsight } from '#features/profile/recentInsight.ts';
import { InsightMetricBlock } from './InsightMetricBlock.tsx';
import { InsightQuoteBlock } from './InsightQuoteBlock.tsx';

interface InsightSheetProps {
  /** Absent while none is open. */
  insight?: RecentInsight;
  onClose: () => void;
}

/** One insight with all that it rests on. */
export function InsightSheet({ insight, onClose }: InsightSheetProps) {
  const { t } = useTranslation();
  const about = [insight?.label, formatMonthDay(insight?.latest_evidence_at)].filter(Boolean);
  return (
    <FloatingSheet
      open={insight !== undefined}
      onClose={onClose}
      title={about.join(' · ') || t('profile.recentInsights')}
      width={560}
    >
      {insight && <InsightDetail insight={insight} />}
    </FloatingSheet>
  );
}

function InsightDetail({ insight }: { insight: RecentInsight }) {
  const { t } = useTranslation();
  const { headline, body, evidence, metric_evidence: metrics } = insight;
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
