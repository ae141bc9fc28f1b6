/*
 * Leads the visitor through the questions, the goals and the result, and keeps the state of all
 * steps here so that moving back and forth loses nothing. Finishing the goals builds a persona and
 * stores it, which opens the result sheet. Sharing hides that sheet while its own dialog is open.
 * The parent receives the persona only when the visitor enters it from the result.
 */
import { useState } from 'react';
import { PersonaResultView } from '#features/profilePage/coldStart/PersonaResultView.tsx';
import { Button } from '#ui/base/Button.tsx';
import { FloatingSheet } from '#ui/sheet/FloatingSheet.tsx';
import { sampleSignup, useDemoSignupStore } from '../../onboarding/signupStore.ts';
import { PersonaMascot } from '../PersonaMascot.tsx';
import { DemoPersonaShare } from '../profile/DemoPersonaShare.tsx';
import { customGoalOf, GoalsDemo, type GoalsChoice } from './GoalsDemo.tsx';
import { buildColdStartPersona, type ColdStartPersona, personalityOf } from './persona.ts';
import { answerScale, coldStartQuestions } from './questions.ts';
import { disclaimer, TendencyDemo } from './TendencyDemo.tsx';

interface ColdStartResultProps {
  persona: ColdStartPersona;
  onShare: () => void;
  onEnter: () => void;
}

/**
 * Adapts the persona to the result view. A blank nickname has been trimmed to an empty string, so
 * `||` is needed here for the fallback 朋友; `??` would keep the empty name.
 */
const ColdStartResult = ({ persona, onShare, onEnter }: ColdStartResultProps) => (
  <PersonaResultView
    persona={{
      ...personalityOf(persona),
      image: <PersonaMascot type={persona.type} named />,
      hey: <span aria-hidden>Hey {persona.profile.nickname || '朋友'},</span>,
      youAre: '你是',
      tagsLabel: '画像标签',
      tone: persona.type.adjective.tone,
    }}
    start={{
      title: '画像起点',
      sentence: persona.startSentence,
      goalsLabel: '目标',
      goals: persona.goalLabels,
    }}
    legal={disclaimer}
  >
    <Button variant="secondary" size="lg" onClick={onShare}>
      分享画像
    </Button>
    <Button size="lg" onClick={onEnter}>
      进入我的画像
    </Button>
  </PersonaResultView>
);

interface ColdStartFlowProps {
  /** An earlier persona, whose answers are filled in at the start. */
  initial?: ColdStartPersona;
  onExit: () => void;
  onDone: (persona: ColdStartPersona) => void;
}

/**
 * A persona has no `customGoal` property when no own goal was selected, so the check for undefined
 * restores the state of the chip. Without a persona, nothing is selected.
 */
const choiceOf = (persona?: ColdStartPersona): GoalsChoice => ({
  ids: persona?.goalIds ?? [],
  custom: persona?.customGoal ?? '',
  isCustomOn: persona?.customGoal !== undefined,
});

/** Asks five questions and at least one goal, and creates a persona from the answers. */
export function ColdStartFlow({ initial, onExit, onDone }: ColdStartFlowProps) {
  const profile = useDemoSignupStore(({ signup }) => signup) ?? sampleSignup;
  // Someone with an earlier persona starts at the goals, since the answers are already filled in,
  // and can still go back to the questions.
  const [step, setStep] = useState<'dims' | 'goals'>(initial ? 'goals' : 'dims');
  const [isFirstPassed, setFirstPassed] = useState(initial !== undefined);
  // Holds one answer for each question, in the order of `coldStartQuestions`; the steps match them
  // by index.
  const [answers, setAnswers] = useState(
    initial?.answers ?? coldStartQuestions.map(() => answerScale.default_value),
  );
  // The initial values are read on the first render only, so a later change of `initial` does not
  // overwrite what the visitor has selected.
  const [choice, setChoice] = useState(() => choiceOf(initial));
  // Undefined until the goals step is finished. Closing the result sheet clears it but keeps
  // answers and goals, so the visitor can adjust them and finish again.
  const [result, setResult] = useState<ColdStartPersona>();
  // Closes the result sheet without clearing the result, so closing the share dialog brings the
  // sheet back.
  const [isSharing, setSharing] = useState(false);

  // Building throws if there is neither a goal id nor an own goal. The button in `GoalsDemo`
  // prevents this by staying disabled while nothing counts as selected.
  const finish = () =>
    setResult(
      buildColdStartPersona({
        answers,
        goalIds: choice.ids,
        customGoal: customGoalOf(choice),
        profile,
      }),
    );

  return (
    <div lang="zh-CN" className="vl-cold-stage">
      {step === 'dims' ? (
        <TendencyDemo
          answers={answers}
          onChange={setAnswers}
          onBack={onExit}
          onNext={() => {
            setFirstPassed(true);
            setStep('goals');
          }}
        />
      ) : (
        <GoalsDemo
          choice={choice}
          onChange={setChoice}
          ready={isFirstPassed}
          onBack={() => setStep('dims')}
          onFinish={finish}
        />
      )}
      <FloatingSheet
        open={result !== undefined && !isSharing}
        onClose={() => setResult(undefined)}
        title="你的画像已生成"
        width={440}
      >
        {result && (
          <ColdStartResult
            persona={result}
            onShare={() => setSharing(true)}
            onEnter={() => {
              // Closes the sheet. The `result` of this render still holds the persona, so the next
              // line can pass it on.
              setResult(undefined);
              onDone(result);
            }}
          />
        )}
      </FloatingSheet>
      {result && (
        <DemoPersonaShare
          open={isSharing}
          onClose={() => setSharing(false)}
          persona={result}
          cold
          name={result.profile.nickname || '朋友'}
        />
      )}
    </div>
  );
}
