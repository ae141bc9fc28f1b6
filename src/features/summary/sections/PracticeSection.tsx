/*
 * Lists practice questions with their type, difficulty, options and answer. The answer is visible
 * from the start: a choice is marked among the options, and a text answer stands in a line below
 * them. The explanation, if there is one, stays folded until the user asks for it.
 */
import { useState } from 'react';
import { useTranslation } from '#i18n/texts.ts';
import type { PracticeQuestion, SummarySection } from '#models/summary/records.ts';
import { cn } from '#ui/base/cn.ts';
import { SummarySectionShell } from '../card/SummarySectionShell.tsx';
import { EvidenceBlock } from '../evidence/EvidenceBlock.tsx';
import { AnnotatedField } from '../text/AnnotatedField.tsx';
import { DividedList } from '../text/DividedList.tsx';
import { ToneChip } from '../text/ToneChip.tsx';

/**
 * Turns a position into a letter by character code: 0 gives A, 2 gives C. Letters end at index 25,
 * which gives Z.
 */
const letterOf = (index: number): string => String.fromCharCode('A'.charCodeAt(0) + index);

/**
 * Takes the whole question because marking an option needs the answer as well. The letters follow
 * the order of the options and are independent of their ids.
 */
const Options = ({ options, answer }: PracticeQuestion) => (
  <ul className="grid gap-1">
    {options.map((option, index) => {
      // Several options can be correct, since `correct_ids` is a list. With a text answer no
      // option is marked. The tick repeats in text what the colour shows.
      const isCorrect = answer.kind === 'choice' && answer.correct_ids.includes(option.id);
      return (
        <li
          key={index}
          className={cn('flex gap-2 rounded-md px-2.5 py-1.5', {
            'bg-accent-soft font-medium text-accent-dark': isCorrect,
          })}
        >
          <span className="font-medium">{letterOf(index)}</span>
          <span className="min-w-0">
            <AnnotatedField of={option} field="content" />
            {isCorrect && ' ✓'}
          </span>
        </li>
      );
    })}
  </ul>
);

/**
 * A component of its own, so each question keeps its own open state and opening one leaves the
 * others as they are.
 */
function Explanation({ item }: { item: PracticeQuestion }) {
  const { t } = useTranslation();
  const [shown, setShown] = useState(false);
  return (
    <>
      <button
        type="button"
        className="vl-reach justify-self-start text-xs font-medium text-accent hover:underline"
        aria-expanded={shown}
        onClick={() => setShown(!shown)}
      >
        {t(shown ? 'summary.hideExplanation' : 'summary.viewExplanation')}
      </button>
      {shown && (
        <p className="whitespace-pre-line text-muted">
          <AnnotatedField of={item} field="explanation" />
        </p>
      )}
    </>
  );
}

function PracticeItem({ item }: { item: PracticeQuestion }) {
  const { t } = useTranslation();
  // The type is always shown as a tag, the difficulty only if set. An empty option list is
  // skipped, which leaves no empty `ul` for questions answered in text.
  const { type, difficulty, options, answer, explanation } = item;
  return (
    <div className="grid gap-2 wrap-anywhere">
      <div className="vl-summary-tags">
        <ToneChip tone="brand">{t(`labels.practiceType.${type}`)}</ToneChip>
        {difficulty && <ToneChip>{t(`labels.practiceDifficulty.${difficulty}`)}</ToneChip>}
      </div>
      <p className="whitespace-pre-line">
        <AnnotatedField of={item} field="question" />
      </p>
      {options.length > 0 && <Options {...item} />}
      {answer.kind === 'text' && (
        <p>
          <span className="font-medium">{t('summary.answer')}</span>{' '}
          <AnnotatedField of={answer} field="text" />
        </p>
      )}
      {explanation && <Explanation item={item} />}
    </div>
  );
}

/**
 * The items are keyed by id, which ties the open state of an explanation to its question even if
 * the order changes.
 */
export const PracticeSection = ({ section }: { section: SummarySection<'practice'> }) => (
  <SummarySectionShell section={section} count={section.items.length}>
    <DividedList>
      {section.items.map((item) => (
        <EvidenceBlock key={item.id} sources={item.sources}>
          <PracticeItem item={item} />
        </EvidenceBlock>
      ))}
    </DividedList>
  </SummarySectionShell>
);
