/*
 * Lists the decisions of a summary, with title, content, reason and owner, and lets the first
 * three be edited in place. The section passes each decision its position, from which `Decision`
 * builds the path that tells the edit fields where their text belongs. Empty parts are left out,
 * so they offer no edit field either.
 */
import { useTranslation } from '#i18n/texts.ts';
import type { DecisionItem, SummarySection } from '#models/summary/records.ts';
import { CircleCheckBigIcon } from '#ui/icons/icons.ts';
import { SummarySectionShell } from '../card/SummarySectionShell.tsx';
import { EvidenceBlock } from '../evidence/EvidenceBlock.tsx';
import { AnnotatedField } from '../text/AnnotatedField.tsx';
import { DividedList } from '../text/DividedList.tsx';
import { EditableSummaryField } from '../text/EditableSummaryField.tsx';
import { LabeledNote } from '../text/LabeledNote.tsx';
import { LineClampText } from '../text/LineClampText.tsx';
import { ParticipantChip } from '../text/ParticipantChip.tsx';

/**
 * The index must be the position in the section's full list. If the list were sorted or filtered
 * before it is drawn, edits would go to another decision.
 */
function Decision({ decision, index }: { decision: DecisionItem; index: number }) {
  const { t } = useTranslation();
  const { title, content, reason, owner, speaker_text } = decision;
  // The start of the path for every field of this decision. For the third one, the reason has the
  // path decisionsTemplate, decisions, 2, reason.
  const path = ['decisionsTemplate', 'decisions', index];
  // If both texts are equal, only the bold line is shown. Its edits then go to `content`, with
  // `mirrorTitle` set, though the limit remains the 512 of a title.
  const isMirrored = title === content;
  return (
    <div className="flex items-start gap-2.5">
      <CircleCheckBigIcon size={18} aria-hidden className="mt-[0.1em] shrink-0 text-accent" />
      <div className="grid min-w-0 flex-1 gap-1.5 wrap-anywhere">
        {title && (
          <div className="font-semibold">
            <EditableSummaryField
              path={[...path, isMirrored ? 'content' : 'title']}
              text={title}
              limit={512}
              plain
              mirrorTitle={isMirrored}
            >
              <AnnotatedField of={decision} field="title" />
            </EditableSummaryField>
          </div>
        )}
        {content && !isMirrored && (
          <LineClampText
            text={content}
            annotation={speaker_text?.content}
            lines={3}
            editField={{ path: [...path, 'content'], limit: 8192 }}
          />
        )}
        {reason && (
          <LabeledNote label={t('summary.reasonLabel')}>
            <EditableSummaryField
              path={[...path, 'reason']}
              text={reason}
              limit={8192}
              plain
              optional
            >
              <AnnotatedField of={decision} field="reason" />
            </EditableSummaryField>
          </LabeledNote>
        )}
        {owner && (
          <div className="vl-summary-tags">
            <ParticipantChip name={owner} />
          </div>
        )}
      </div>
    </div>
  );
}

/** Shows decisions and the reasons for them. */
export const DecisionsSection = ({ section }: { section: SummarySection<'decisions'> }) => (
  <SummarySectionShell section={section} count={section.decisions.length}>
    <DividedList>
      {section.decisions.map((decision, index) => (
        <EvidenceBlock key={index} sources={decision.sources}>
          <Decision decision={decision} index={index} />
        </EvidenceBlock>
      ))}
    </DividedList>
  </SummarySectionShell>
);
