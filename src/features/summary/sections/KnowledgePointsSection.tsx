/*
 * Lists the knowledge points of a summary, one list entry per point, each wrapped in a block that
 * receives the sources of that point. A point is a description list whose title row is always
 * there, while the rows for definition and explanation appear when the record has that text. The
 * frame around the list receives the number of points.
 */
import type { ReactNode } from 'react';
import { useTranslation } from '#i18n/texts.ts';
import type { KnowledgePointItem, SummarySection } from '#models/summary/records.ts';
import { SummarySectionShell } from '../card/SummarySectionShell.tsx';
import { EvidenceBlock } from '../evidence/EvidenceBlock.tsx';
import { AnnotatedField } from '../text/AnnotatedField.tsx';
import { ToneChip } from '../text/ToneChip.tsx';
import './knowledgePoints.css';

interface FieldProps {
  /**
   * Used for the modifier class alone, for example
   * `vl-final-summary-knowledge-point__field--term`. The visible heading comes from `label`.
   */
  name: 'term' | 'definition' | 'explanation';
  label: string;
  children: ReactNode;
}

/**
 * The `div` keeps a `dt` and its `dd` together as one styled row, which HTML permits directly
 * inside a `dl`.
 */
const Field = ({ name, label, children }: FieldProps) => (
  <div
    className={`vl-final-summary-knowledge-point__field vl-final-summary-knowledge-point__field--${name}`}
  >
    <dt>{label}</dt>
    <dd>{children}</dd>
  </div>
);

/** `marked` adds a label that the point needs a review. */
function KnowledgePoint({ point, marked }: { point: KnowledgePointItem; marked: boolean }) {
  const { t } = useTranslation();
  return (
    <dl className="vl-final-summary-knowledge-point__fields">
      <Field name="term" label={t('summary.knowledgeTerm')}>
        <AnnotatedField of={point} field="title" />{' '}
        {marked && <ToneChip tone="warn">{t('summary.needsReview')}</ToneChip>}
      </Field>
      {point.definition && (
        <Field name="definition" label={t('summary.knowledgeDefinition')}>
          <AnnotatedField of={point} field="definition" />
        </Field>
      )}
      {point.explanation && (
        <Field name="explanation" label={t('summary.knowledgeExplanation')}>
          <AnnotatedField of={point} field="explanation" />
        </Field>
      )}
    </dl>
  );
}

/** Shows terms from a conversation with their definitions. */
export const KnowledgePointsSection = ({
  section,
}: {
  /**
   * If the section as a whole needs a review, its points get no label of their own. The label
   * appears on a point with `needs_review` in a section without it.
   */
  section: SummarySection<'knowledge_points'>;
}) => (
  <SummarySectionShell section={section} count={section.points.length}>
    <ul className="vl-final-summary-knowledge-points">
      {section.points.map((point) => (
        <li key={point.id} className="vl-final-summary-knowledge-point">
          <EvidenceBlock sources={point.sources} className="vl-final-summary-knowledge-point__body">
            <KnowledgePoint point={point} marked={point.needs_review && !section.needs_review} />
          </EvidenceBlock>
        </li>
      ))}
    </ul>
  </SummarySectionShell>
);
