/*
 * Shows each conflict of a summary with its kind, its state, the positions taken and the outcome.
 * The section wraps every conflict in a block with its sources, and `Conflict` passes its item on
 * to `Positions` for the table. Plain values of the item decide which parts appear, while
 * `AnnotatedField` receives the item and a field name and draws the text itself. Conflicts are
 * keyed by their ID, so the IDs must be unique within a section.
 */
import { useTranslation } from '#i18n/texts.ts';
import type { ConflictItem, SummarySection } from '#models/summary/records.ts';
import { SummarySectionShell } from '../card/SummarySectionShell.tsx';
import { EvidenceBlock } from '../evidence/EvidenceBlock.tsx';
import { AnnotatedField } from '../text/AnnotatedField.tsx';
import { DividedList } from '../text/DividedList.tsx';
import { HighlightStrip } from '../text/HighlightStrip.tsx';
import { LabeledNote } from '../text/LabeledNote.tsx';
import { ParticipantChip } from '../text/ParticipantChip.tsx';
import { ToneChip } from '../text/ToneChip.tsx';
import './table.css';

/**
 * Takes the whole conflict but uses only its type and positions. The type supplies the heading of
 * the second column, so a new type needs a text under `labels.conflictKind`. Rows are keyed by
 * index, which suits rows that keep no state. A rationale appears under its position only if there
 * is one.
 */
function Positions({ type, positions }: ConflictItem) {
  const { t } = useTranslation();
  return (
    <div className="vl-final-summary-table-wrap">
      <table className="vl-final-summary-table vl-final-summary-table--compact">
        <colgroup>
          <col className="vl-final-summary-table__key-col" />
          <col />
        </colgroup>
        <thead>
          <tr>
            <th scope="col" className="vl-final-summary-table__header">
              {t('summary.optionLabel')}
            </th>
            <th scope="col" className="vl-final-summary-table__header">
              {t(`labels.conflictKind.${type}`)}
            </th>
          </tr>
        </thead>
        <tbody>
          {positions.map((position, index) => (
            <tr key={index} className="vl-final-summary-table__row">
              <td className="vl-final-summary-table__cell vl-final-summary-table__cell--key">
                <ParticipantChip name={position.speaker} label="" />
              </td>
              <td className="vl-final-summary-table__cell">
                <AnnotatedField of={position} field="position" />
                {position.rationale && (
                  <LabeledNote label={t('summary.reasonLabel')}>
                    <AnnotatedField of={position} field="rationale" />
                  </LabeledNote>
                )}
              </td>
            </tr>
          ))}
        </tbody>
      </table>
    </div>
  );
}

/**
 * Only the status "resolved" gets the brand tone, and every other status is shown as a warning.
 * The resolution depends on its own text, not on the status, so it also appears for a conflict
 * that isn't marked as resolved. Without positions the table is left out, which avoids a table
 * with nothing but headings.
 */
function Conflict({ conflict }: { conflict: ConflictItem }) {
  const { t } = useTranslation();
  const { type, status, positions, description, resolution } = conflict;
  return (
    <div className="grid gap-2 wrap-anywhere">
      <div className="vl-summary-tags">
        <span className="font-semibold">
          <AnnotatedField of={conflict} field="title" />
        </span>
        <ToneChip>{t(`labels.conflictKind.${type}`)}</ToneChip>
        <ToneChip tone={status === 'resolved' ? 'brand' : 'warn'}>
          {t(`labels.conflictState.${status}`)}
        </ToneChip>
      </div>
      {description && (
        <p>
          <AnnotatedField of={conflict} field="description" />
        </p>
      )}
      {positions.length > 0 && <Positions {...conflict} />}
      {resolution && (
        <HighlightStrip label={t('summary.resolution')}>
          <AnnotatedField of={conflict} field="resolution" />
        </HighlightStrip>
      )}
    </div>
  );
}

/** Shows disagreements, with the position of each person. */
export const ConflictsSection = ({ section }: { section: SummarySection<'conflicts'> }) => (
  <SummarySectionShell section={section} count={section.conflicts.length}>
    <DividedList>
      {section.conflicts.map((conflict) => (
        <EvidenceBlock key={conflict.id} sources={conflict.sources}>
          <Conflict conflict={conflict} />
        </EvidenceBlock>
      ))}
    </DividedList>
  </SummarySectionShell>
);
