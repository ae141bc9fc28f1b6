/*
 * Shows worked examples, each with a title and, where present, a context, numbered steps and a
 * takeaway. `Example` reads the fields to decide what to show, and the annotated components draw
 * the texts with their speaker annotations.
 */
import { useTranslation } from '#i18n/texts.ts';
import type { ExampleItem, SummarySection } from '#models/summary/records.ts';
import { SummarySectionShell } from '../card/SummarySectionShell.tsx';
import { EvidenceBlock } from '../evidence/EvidenceBlock.tsx';
import { AnnotatedField } from '../text/AnnotatedField.tsx';
import { AnnotatedInlineText } from '../text/AnnotatedInlineText.tsx';
import { DividedList } from '../text/DividedList.tsx';
import { HighlightStrip } from '../text/HighlightStrip.tsx';
import { LineClampText } from '../text/LineClampText.tsx';

/**
 * Annotations are stored by position, counted from 0, while the visible number starts at 1: the
 * second step shows 2 and looks up "steps/1". The steps must therefore stay in their original
 * order.
 */
const Steps = ({ steps, speaker_text }: ExampleItem) => (
  <ol className="grid gap-1.5">
    {steps.map((step, index) => (
      <li key={index} className="flex items-start gap-2">
        <span className="vl-summary-number">{index + 1}</span>
        <span className="min-w-0">
          <AnnotatedInlineText text={step} annotation={speaker_text?.[`steps/${index}`]} />
        </span>
      </li>
    ))}
  </ol>
);

/**
 * The title is drawn in any case. A takeaway, context or list of steps that is empty leaves no
 * heading or gap behind.
 */
function Example({ example }: { example: ExampleItem }) {
  const { t } = useTranslation();
  const { context, steps, takeaway, speaker_text } = example;
  return (
    <div className="grid gap-2 wrap-anywhere">
      <strong>
        <AnnotatedField of={example} field="title" />
      </strong>
      {context && <LineClampText text={context} annotation={speaker_text?.context} lines={3} />}
      {steps.length > 0 && <Steps {...example} />}
      {takeaway && (
        <HighlightStrip label={t('summary.takeaway')}>
          <AnnotatedField of={example} field="takeaway" />
        </HighlightStrip>
      )}
    </div>
  );
}

/**
 * The IDs serve as React keys and must differ within the section.
 */
export const ExamplesSection = ({ section }: { section: SummarySection<'examples'> }) => (
  <SummarySectionShell section={section} count={section.examples.length}>
    <DividedList>
      {section.examples.map((example) => (
        <EvidenceBlock key={example.id} sources={example.sources}>
          <Example example={example} />
        </EvidenceBlock>
      ))}
    </DividedList>
  </SummarySectionShell>
);
