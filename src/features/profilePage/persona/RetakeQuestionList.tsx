/*
 * Draws one slider question for each entry of the assessment. The answers belong to the parent and
 * are matched to the questions by position in the list.
 */
import type { PersonalityAssessment } from '#features/profile/persona/personalityAssessment.ts';
import { TendencyQuestion } from './TendencyQuestion.tsx';

interface RetakeQuestionListProps {
  assessment: Pick<PersonalityAssessment, 'questions' | 'scale'>;
  /** One answer for each question. */
  values: readonly number[];
  disabled?: boolean;
  /**
   * `at` is the position in `questions`, not the question's own `index`, which serves only as the
   * key.
   */
  onChange: (at: number, value: number) => void;
}

export const RetakeQuestionList = ({
  assessment: { questions, scale },
  values,
  disabled,
  onChange,
}: RetakeQuestionListProps) => (
  <ol className="vl-tendencies">
    {questions.map((question, at) => {
      // A missing answer starts at the scale's default, while an answer of 0 is kept.
      const value = values[at] ?? scale.default_value;
      const { left_label, right_label } = question;
      return (
        <TendencyQuestion
          key={question.index}
          question={question}
          scale={scale}
          value={value}
          disabled={disabled}
          valueText={() => `${left_label} — ${right_label}: ${value}`}
          onChange={(next) => onChange(at, next)}
        />
      );
    })}
  </ol>
);
