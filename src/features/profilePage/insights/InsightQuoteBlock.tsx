/*
 * Renders a quote as shortened text in corner brackets, followed by a line with its source, date,
 * title and speaker. cleanEvidenceQuote first splits the raw quote into a title and a text, and
 * the text then also helps to find the path to the source. Without a path, the source is plain
 * text instead of a link.
 */
import { Link } from 'react-router';
import { ClampedText } from '#features/summary/text/ClampedText.tsx';
import { profileReferencePath } from '#records/evidence/profileReferencePath.ts';
import { appRoutes } from '#routing/paths.ts';
import { formatMonthDay } from '#texts/dates.ts';
import { useTranslation } from '#texts/texts.ts';
import { ArrowUpRightIcon } from '#ui/icons/icons.ts';
import type { RecentInsightEvidence } from '#features/profile/recentInsight.ts';
import { cleanEvidenceQuote } from './evidenceQuote.ts';

/** Words that an insight rests on, and the way to where they were said. */
export function InsightQuoteBlock({ evidence }: { evidence: RecentInsightEvidence }) {
  const { t } = useTranslation();
  const { title, text } = cleanEvidenceQuote(evidence.quote);
  const path = profileReferencePath(evidence, text.split('\n')[0]);
  // Any other attribution gives false, which the filter below removes from the line.
  const attribution =
    evidence.attribution === 'other'
      ? t('profile.insightAttributionOther')
      : evidence.attribution === 'authoritative_event' && t('profile.insightAttributionEvent');
  // An empty title falls back to the context label.
  const about = [
    formatMonthDay(evidence.occurred_at),
    title || evidence.context_label,
    attribution,
  ];
  const source = t(`chat.referenceSource.${evidence.source}`);
  // The brackets make this non-empty even for an empty text, so the markup tests the text instead.
  const quoted = `「${text}」`;
  return (
    <div className="vl-insight-quote">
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
        <span>{about.filter(Boolean).join(' · ')}</span>
      </p>
    </div>
  );
}
