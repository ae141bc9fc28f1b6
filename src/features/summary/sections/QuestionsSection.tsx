/*
 * Shows questions and their answers as threads marked Q and A, with a status in place of the
 * answer while a question is open. Both texts can carry an edit path that leads to their place in
 * the summary template. These paths contain the index of the question, so the list has to be
 * rendered in the order of the record.
 */
import { useTranslation } from '#i18n/texts.ts';
import type { QuestionItem, SummarySection } from '#models/summary/records.ts';
import { ClockIcon } from '#ui/icons/icons.ts';
import { SummarySectionShell } from '../card/SummarySectionShell.tsx';
import { EvidenceBlock } from '../evidence/EvidenceBlock.tsx';
import { AnnotatedField } from '../text/AnnotatedField.tsx';
import { DividedList } from '../text/DividedList.tsx';
import { EditableSummaryField } from '../text/EditableSummaryField.tsx';
import { LineClampText } from '../text/LineClampText.tsx';
import './questions.css';

/**
 * `index` is the position of the question in the section. It is needed here for the edit path
 * alone.
 */
function Answer({ item, index }: { item: QuestionItem; index: number }) {
  const { t } = useTranslation();
  // Compares with `undefined` on purpose of the type: an empty string still counts as an answer
  // and does not give the open status.
  if (item.answer === undefined) {
    return (
      <span className="vl-final-summary-question__status">
        <ClockIcon size={13} aria-hidden />
        {t('summary.stillOpen')}
      </span>
    );
  }
  // The answer of the third question has the path `questionsTemplate`, `questions`, 2, `answered`,
  // `answer`. The extra step `answered` is absent from the path of the question text. The letter
  // is hidden from screen readers.
  return (
    <>
      <span aria-hidden className="vl-final-summary-question__separator" />
      <span
        aria-hidden
        className="vl-final-summary-question__marker vl-final-summary-question__marker--answer"
      >
        A
      </span>
      <div className="vl-final-summary-question__answer">
        <LineClampText
          text={item.answer}
          annotation={item.speaker_text?.answer}
          editField={{
            path: ['questionsTemplate', 'questions', index, 'answered', 'answer'],
            limit: 8192,
          }}
        />
      </div>
    </>
  );
}

/**
 * Filtering or sorting the questions before the `map` would shift the indexes, and an edit would
 * then point to another question. The limits differ too: 2048 for a question, 8192 for an answer.
 */
export const QuestionsSection = ({ section }: { section: SummarySection<'questions'> }) => (
  <SummarySectionShell section={section} count={section.questions.length}>
    <div className="vl-final-summary-questions">
      <DividedList>
        {section.questions.map((item, index) => (
          <EvidenceBlock key={index} sources={item.sources} className="vl-final-summary-question">
            <div className="vl-final-summary-question__thread">
              <span aria-hidden className="vl-final-summary-question__marker">
                Q
              </span>
              <div className="vl-final-summary-question__text">
                <EditableSummaryField
                  path={['questionsTemplate', 'questions', index, 'question']}
                  text={item.question}
                  limit={2048}
                  plain
                >
                  <AnnotatedField of={item} field="question" />
                </EditableSummaryField>
              </div>
              <Answer item={item} index={index} />
            </div>
          </EvidenceBlock>
        ))}
      </DividedList>
    </div>
  </SummarySectionShell>
);
