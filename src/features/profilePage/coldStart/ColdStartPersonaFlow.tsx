/*
 * Runs the questionnaire from its first page through two steps to the resulting persona.
 * `ColdStartPersonaFlow` waits for the loaded questionnaire, and `Questions` keeps the answers of
 * both steps in its own state. Two sources decide what is shown: the step in the URL and the
 * `onboarding` of the store; an effect moves the URL to the step that the service expects. Answers
 * go out through `submit`, and a completed reply is kept in `result`, which opens the sheet with
 * the persona. Closing that sheet calls `onDone`.
 */
import { useEffect, useEffectEvent, useState } from 'react';
import { useAuthStore } from '#features/account/session/authStore.ts';
import { getUserDisplayName } from '#features/account/user/displayName.ts';
import type { ProfileOnboardingAnswer } from '#features/profile/persona/calls.ts';
import type { ProfileOnboarding } from '#features/profile/persona/personaOnboarding.ts';
import { useProfileStore } from '#features/profile/profileStore.ts';
import { useTranslation } from '#i18n/texts.ts';
import { useNativeBackAction } from '#routing/nativeBack.ts';
import { FloatingSheet } from '#ui/sheet/FloatingSheet.tsx';
import { LoadedView } from '#ui/status/LoadedView.tsx';
import { useSaving } from '#ui/toast/useSaving.ts';
import {
  chosenCount,
  customGoal,
  type GoalChoice,
  type GoalLabels,
  goalLabelsOf,
  noGoals,
} from './chosenGoals.ts';
import { ColdStartEntry } from './ColdStartEntry.tsx';
import { GoalsStep } from './GoalsStep.tsx';
import { PersonaResultCard } from './PersonaResultCard.tsx';
import { StepStage } from './StepStage.tsx';
import { TendencyStep } from './TendencyStep.tsx';
import { useColdStartStep } from './useColdStartStep.ts';

interface ColdStartPersonaFlowProps {
  /** Called when the user has closed the result, or at once if the questionnaire was completed in another window. */
  onDone: () => void;
  onLater?: () => void;
  /**
   * While the dialog that it opens is visible, the sheet is closed but `result` stays set, so the
   * sheet comes back afterwards.
   */
  onShare?: () => void;
  /** Whether the dialog that `onShare` opens is visible. */
  sharing?: boolean;
}

interface Result {
  onboarding: ProfileOnboarding;
  /**
   * The labels from before the last answer, for goals that the completed questionnaire no longer
   * lists among its options.
   */
  goalLabels: GoalLabels;
}

/** Returns the scale for the answers. If the service sends none, it runs from 1 to 7. */
function scaleOf({ scale }: ProfileOnboarding) {
  // Each bound has its own fallback, so a scale that lacks only one of them keeps the other.
  const { min_value = 1, max_value = 7 } = scale ?? {};
  // Takes the rounded middle if there is no default: (1 + 7) / 2 = 4. Because of `||`, a default
  // of 0 is replaced as well.
  const default_value = scale?.default_value || Math.round((min_value + max_value) / 2);
  return { min_value, max_value, default_value };
}

function Questions({
  onboarding,
  onDone,
  onLater,
  onShare,
  sharing,
}: ColdStartPersonaFlowProps & { onboarding: ProfileOnboarding }) {
  const { t } = useTranslation();
  const nickname = getUserDisplayName(useAuthStore(({ user }) => user));
  // Read without subscribing, since only the two functions are needed here and the data arrives as
  // `onboarding`.
  const { loadOnboarding, submitOnboardingAnswer } = useProfileStore.getState();
  const { step, open, replace, back } = useColdStartStep();
  const { saving, save } = useSaving();
  // Undefined until the user changes an answer, so that `values` can follow the questions and the
  // scale until then.
  const [answers, setAnswers] = useState<readonly number[]>();
  // Kept here because `GoalsStep` unmounts when the step changes; the choice is still there when
  // the user returns.
  const [choice, setChoice] = useState<GoalChoice>(noGoals);
  // Once this is set, the steps are hidden and `followService` does nothing, so `onDone` waits
  // until the user leaves the result.
  const [result, setResult] = useState<Result>();

  // The answers are sent as a bare list and belong to the questions by position, so the order has
  // to be fixed. `toSorted` returns a copy and leaves the array in the store as it is.
  const questions = onboarding.questions.toSorted((one, other) => one.index - other.index);
  const scale = scaleOf(onboarding);
  // Five untouched questions on a scale from 1 to 7 give [4, 4, 4, 4, 4], and this list is sent if
  // the user goes on without moving a slider.
  const values = answers ?? questions.map(() => scale.default_value);
  // The service calls the first step 'tendency' and the URL calls it 'dims'. Anything other than
  // 'goals' leads there.
  const stepDue = onboarding.step === 'goals' ? 'goals' : 'dims';

  // Takes the step out of the URL before `onDone`, so that the address doesn't keep naming a step
  // that is over.
  function finish() {
    if (step !== 'entry') replace('entry');
    onDone();
  }

  const submit = (answer: ProfileOnboardingAnswer) =>
    void save(async () => {
      const next = await submitOnboardingAnswer(answer);
      // A reply that isn't completed sets nothing here; the effect below then moves on to the step
      // that is due. The labels come from `onboarding` as it was when the answer was sent.
      if (next.status === 'completed')
        setResult({ onboarding: next, goalLabels: goalLabelsOf(onboarding) });
    });

  /** Shows the next step after an answer, even if the answer was sent from another window. */
  const followService = useEffectEvent(() => {
    // During saving, the store may already hold the completed questionnaire while `result` is
    // still unset. Going on then would end the flow before the persona is shown.
    if (result || saving) return;
    // Completed without a `result` means that the answers weren't sent from here, so there is no
    // persona to present. Otherwise an open step is corrected: a URL that names 'goals' while the
    // tendencies are due goes back to 'dims'. The first page stays, as the user hasn't begun.
    if (onboarding.status === 'completed') finish();
    else if (step !== 'entry' && step !== stepDue) replace(stepDue);
  });
  // `saving` is a dependency because the check is skipped while it is set and has to be made up
  // for afterwards. The effect event reads the latest `result` and `onDone` without listing them.
  useEffect(() => followService(), [onboarding, step, saving]);
  useNativeBackAction(step !== 'entry', back);

  const shared = { title: onboarding.title, saving, onReload: loadOnboarding, onBack: back };
  return (
    <>
      {step === 'entry' ? (
        <ColdStartEntry
          nickname={nickname}
          hasTendency={stepDue === 'goals' || onboarding.status === 'completed'}
          onContinue={() => open(stepDue)}
          onLater={onLater}
        />
      ) : (
        <StepStage key={step} name={onboarding.title} onBack={back}>
          {!result && step === 'dims' && (
            <TendencyStep
              {...shared}
              questions={questions}
              scale={scale}
              values={values}
              onChange={setAnswers}
              onSubmit={() => submit({ step: 'tendency', values })}
            />
          )}
          {!result && step === 'goals' && (
            <GoalsStep
              {...shared}
              options={onboarding.goal_options}
              choice={choice}
              onChange={setChoice}
              onSubmit={() => {
                // Repeats the condition that disables the button in `GoalsStep`, so an empty
                // choice isn't sent even if `onSubmit` is called in another way.
                if (chosenCount(choice) === 0) return;
                const { presets } = choice;
                // `customGoal` trims the text, so ' Sing ' is sent as 'Sing', and gives an empty
                // text if the user's own goal is switched off.
                submit({ step: 'goals', presets, custom_goal: customGoal(choice) });
              }}
            />
          )}
        </StepStage>
      )}
      <FloatingSheet
        open={result !== undefined && !sharing}
        onClose={finish}
        title={t('profileCold.resultTitle')}
        width={440}
      >
        {result && (
          <PersonaResultCard
            state={result.onboarding}
            goalLabels={result.goalLabels}
            nickname={nickname}
            onEnter={finish}
            onShare={onShare}
          />
        )}
      </FloatingSheet>
    </>
  );
}

/** Guides a user without a persona through the questionnaire. */
export function ColdStartPersonaFlow(props: ColdStartPersonaFlowProps) {
  const { onboarding, onboardingError, loadOnboarding } = useProfileStore();
  const reload = async () => void (await loadOnboarding());
  const loaded = { value: onboarding, error: onboardingError, reload };
  return (
    <LoadedView loaded={loaded}>
      {(value) => <Questions {...props} onboarding={value} />}
    </LoadedView>
  );
}
