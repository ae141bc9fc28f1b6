/*
 * Renders the questions step from answers that the parent owns. Questions, answers and ids live in
 * separate lists that are matched by index, so all of them must keep the same order. Moving a
 * slider reports a new array in which only that answer differs.
 */
import { ColdStartStepPage } from '#features/profilePage/coldStart/ColdStartStepPage.tsx';
import { TendencyQuestion } from '#features/profilePage/persona/TendencyQuestion.tsx';
import { Button } from '#ui/base/Button.tsx';
import { ArrowRightIcon } from '#ui/icons/icons.ts';
import {
  answerScale,
  coldStartQuestions,
  leanLabels,
  leanOf,
  scaleQuestions,
} from './questions.ts';

/** A note below the questions, the goals and the result. */
export const disclaimer = '这不是对你的定义，而是 Vorlane 陪你看见此刻的自己。';

interface TendencyDemoProps {
  /**
   * Needs an entry for each of `scaleQuestions`, because the lookup below asserts that one exists.
   */
  answers: readonly number[];
  onChange: (answers: number[]) => void;
  onBack: () => void;
  onNext: () => void;
}

/** Shows the first step: five questions about the visitor's personality. */
export const TendencyDemo = ({ answers, onChange, onBack, onNext }: TendencyDemoProps) => (
  <ColdStartStepPage
    index={1}
    eyebrow="第 1 步 · 你的倾向"
    title="你更靠近哪一边？"
    meta="拖动滑块，靠得越近倾向越强，中间也是一种答案"
    stepOf="第 1 步，共 2 步"
    back="返回"
    legal={disclaimer}
    onBack={onBack}
    action={
      <Button size="lg" onClick={onNext}>
        下一步
        <ArrowRightIcon size={16} />
      </Button>
    }
  >
    <ol className="vl-tendencies">
      {scaleQuestions.map((question, at) => {
        const value = answers[at]!;
        // Describes how strongly the answer leans. The spoken value puts this label before the
        // name of the pole, or uses it alone when no pole is given.
        const lean = leanLabels[leanOf(value)]!;
        return (
          <TendencyQuestion
            key={coldStartQuestions[at]!.id}
            question={question}
            scale={answerScale}
            value={value}
            valueText={(pole) => (pole ? `${lean}：${pole}` : lean)}
            onChange={(answer) => onChange(answers.with(at, answer))}
          />
        );
      })}
    </ol>
  </ColdStartStepPage>
);
