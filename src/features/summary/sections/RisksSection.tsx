/*
 * Lists risks with title, description, tags, impact and mitigation, leaving out the optional texts
 * that are absent. The severity is mapped to a tone once, and that tone colours both the severity
 * tag and the block around the risk.
 */
import { useTranslation } from '#i18n/texts.ts';
import type { RiskItem, SummarySection } from '#models/summary/records.ts';
import { SummarySectionShell } from '../card/SummarySectionShell.tsx';
import { EvidenceBlock } from '../evidence/EvidenceBlock.tsx';
import { AnnotatedField } from '../text/AnnotatedField.tsx';
import { DividedList } from '../text/DividedList.tsx';
import { LabeledNote } from '../text/LabeledNote.tsx';
import { LineClampText } from '../text/LineClampText.tsx';
import { ParticipantChip } from '../text/ParticipantChip.tsx';
import { formatSummaryDate } from '../text/summaryDates.ts';
import { type ChipTone, ToneChip } from '../text/ToneChip.tsx';

/**
 * Critical and high share a tone, as do low and unknown, so the tag text is what tells them apart.
 * The values also end up in class names such as `vl-summary-risk--danger`, so a new tone here
 * needs a matching style.
 */
const severityTones: Record<RiskItem['severity'], ChipTone> = {
  critical: 'danger',
  high: 'danger',
  medium: 'warn',
  low: 'muted',
  unknown: 'muted',
};

/**
 * Type always has a tag. Unknown severity or status gets none, though the block still has the
 * muted tone for an unknown severity. An open blocker of high severity shows two danger tags and a
 * muted status; any other known status uses the brand tone.
 */
function Tags({ type, severity, status, owner, due_at }: RiskItem) {
  const { t } = useTranslation();
  return (
    <div className="vl-summary-tags">
      <ToneChip tone={type === 'blocker' ? 'danger' : 'muted'}>
        {t(`labels.riskType.${type}`)}
      </ToneChip>
      {severity !== 'unknown' && (
        <ToneChip tone={severityTones[severity]}>{t(`labels.riskSeverity.${severity}`)}</ToneChip>
      )}
      {status !== 'unknown' && (
        <ToneChip tone={status === 'open' ? 'muted' : 'brand'}>
          {t(`labels.riskStatus.${status}`)}
        </ToneChip>
      )}
      {owner && <ParticipantChip name={owner} />}
      {due_at && <ToneChip>{t('summary.due', { date: formatSummaryDate(due_at) })}</ToneChip>}
    </div>
  );
}

/**
 * The description is passed as plain text with its annotation because `LineClampText` takes the
 * two separately, while `AnnotatedField` picks a field from the record by name. The tags stand
 * between the description and the notes on impact and mitigation.
 */
function Risk({ risk }: { risk: RiskItem }) {
  const { t } = useTranslation();
  return (
    <div className="grid gap-1.5 wrap-anywhere">
      <p className="font-semibold">
        <AnnotatedField of={risk} field="title" />
      </p>
      {risk.description && (
        <LineClampText
          text={risk.description}
          annotation={risk.speaker_text?.description}
          lines={3}
        />
      )}
      <Tags {...risk} />
      {risk.impact && (
        <LabeledNote label={t('summary.impactLabel')}>
          <AnnotatedField of={risk} field="impact" />
        </LabeledNote>
      )}
      {risk.mitigation && (
        <LabeledNote label={t('summary.mitigationLabel')}>
          <AnnotatedField of={risk} field="mitigation" />
        </LabeledNote>
      )}
    </div>
  );
}

/** Shows risks, and problems that already exist. */
export const RisksSection = ({ section }: { section: SummarySection<'risks_issues'> }) => (
  <SummarySectionShell section={section} count={section.items.length}>
    <DividedList>
      {section.items.map((risk) => (
        <EvidenceBlock
          key={risk.id}
          sources={risk.sources}
          className={`vl-summary-risk vl-summary-risk--${severityTones[risk.severity]}`}
        >
          <Risk risk={risk} />
        </EvidenceBlock>
      ))}
    </DividedList>
  </SummarySectionShell>
);
