/*
 * Renders the first step of the questionnaire, with one scale for each question. The parent owns
 * the answers: a change produces a new list for `onChange`, which comes back as `values`.
 * Questions and answers are matched by position, so both lists need the same length and order. If
 * there are no questions, a view for loading them again takes their place and the button is
 * disabled.
 */
import type { AnswerScale, ScaleQuestion } from '#features/profile/persona/persona.ts';
import { useTranslation } from '#i18n/texts.ts';
import { Button } from '#ui/base/Button.tsx';
import { ArrowRightIcon } from '#ui/icons/icons.ts';
import { LoadFailedView } from '#ui/status/LoadFailedView.tsx';
import { TendencyQuestion } from '../persona/TendencyQuestion.tsx';
import { ColdStartStepPage } from './ColdStartStepPage.tsx';

interface TendencyStepProps {
  /**
   * If it is empty, the name of the task becomes the heading.
   */
  title: string;
  /**
   * Shown in the given order. The `index` of a question is only its React key here and doesn't
   * pick its answer.
   */
  questions: readonly ScaleQuestion[];
  scale: AnswerScale;
  /** One answer for each question. */
  values: readonly number[];
  saving: boolean;
  /**
   * Receives the whole list. Changing the first of [4, 4, 4, 4, 4] to 6 passes [6, 4, 4, 4, 4],
   * and the old list stays unchanged.
   */
  onChange: (values: number[]) => void;
  onReload: () => unknown;
  onBack: () => void;
  /**
   * Can be called before any answer is changed, since the button needs only questions to be
   * enabled.
   */
  onSubmit: () => void;
}

/** Asks five questions, each with a scale between two opposites. */
export function TendencyStep({
  title,
  questions,
  scale,
  values,
  saving,
  onChange,
  onReload,
  onBack,
  onSubmit,
}: TendencyStepProps) {
  const { t } = useTranslation();
  const name = t('profileCold.task1Title');
  return (
    <ColdStartStepPage
      index={1}
      eyebrow={`${t('profileCold.stepEyebrow', { index: 1 })} · ${name}`}
      title={title || name}
      stepOf={t('profileCold.stepOf', { index: 1 })}
      back={t('profileCold.back')}
      legal={t('profileCold.disclaimer')}
      saving={saving}
      onBack={onBack}
      action={
        <Button size="lg" loading={saving} disabled={questions.length === 0} onClick={onSubmit}>
          {t('profileCold.next')}
          <ArrowRightIcon size={16} />
        </Button>
      }
    >
      {questions.length === 0 ? (
        <LoadFailedView onRetry={onReload} />
      ) : (
        <ol className="vl-tendencies">
          {questions.map((question, at) => (
            <TendencyQuestion
              key={question.index}
              question={question}
              scale={scale}
              value={values[at]!}
              valueText={(pole) => pole ?? t('profileCold.mid')}
              onChange={(value) => onChange(values.with(at, value))}
            />
          ))}
        </ol>
      )}
    </ColdStartStepPage>
  );
}
