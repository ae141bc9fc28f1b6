/*
 * Runs the onboarding with answers kept in the state of the page. `useDemoScreen` gives the
 * current screen, and each question reports its changes to `change`, which merges them into
 * `answers`. When the screen number reaches `countedScreens`, the completion view replaces the
 * questions, and an effect copies part of the answers to the demo signup store.
 */
import { useEffect, useEffectEvent, useState } from 'react';
import { countedScreens, onboardingScreens } from '#features/onboarding/screens.ts';
import { useOnboardingCopy } from '#features/onboarding/useOnboardingCopy.ts';
import { useTranslation } from '#i18n/texts.ts';
import { usePageTitle } from '#ui/page/usePageTitle.ts';
import { CompletionDemo } from './onboarding/CompletionDemo.tsx';
import { type DemoAnswers, noAnswers, reachableScreens } from './onboarding/demoAnswers.ts';
import { useOfferedTopics, useOfferedWork } from './onboarding/offeredAnswers.ts';
import { QuestionDemo } from './onboarding/QuestionDemo.tsx';
import { useDemoSignupStore } from './onboarding/signupStore.ts';
import { useAvatarDemo } from './onboarding/useAvatarDemo.tsx';
import { useDemoScreen } from './onboarding/useDemoScreen.ts';

/** Shows the onboarding as a new user sees it. The answers are not sent to the service. */
export default function OnboardingDemoPage() {
  usePageTitle('新手引导');
  const { t } = useTranslation();
  const copy = useOnboardingCopy();
  const { screen, furthest, show } = useDemoScreen();
  const [answers, setAnswers] = useState(noAnswers);
  const { avatar, pick, dialog } = useAvatarDemo();
  const offeredWork = useOfferedWork();
  const offeredTopics = useOfferedTopics();
  const { name, voice, work, topics, about } = answers;
  // Merges into the latest state, so two changes in one event are both kept. The call during
  // rendering below doesn't loop: React renders again with `voice` set to "idle", which makes the
  // condition false.
  const change = (changed: Partial<DemoAnswers>) =>
    setAnswers((before) => ({ ...before, ...changed }));
  // If the visitor leaves the voice screen during a recording, the recording is discarded.
  if (voice === 'recording' && onboardingScreens[screen] !== 'voice') change({ voice: 'idle' });

  const nickname = name.trim();
  const job = work.occupation.trim();
  // Holds labels, not ids. A topic that is not among the offered ones gets its translated text.
  const focus = topics.map(
    (id) => offeredTopics.find(({ topic }) => topic === id)?.label ?? t(`onboard.topics.${id}`),
  );
  const isComplete = screen === countedScreens;
  // `focus` is a new array on each render, so the effect depends on this text, which is compared
  // by value.
  const savedAnswers = JSON.stringify([nickname, job, focus]);
  const save = useEffectEvent(() =>
    useDemoSignupStore.getState().save({ nickname, job: job || null, focus, hobbies: [] }),
  );
  // Saves on reaching the completion, and again if a saved answer changes while it is shown.
  useEffect(() => {
    if (isComplete) save();
  }, [isComplete, savedAnswers]);

  const progress = {
    total: countedScreens,
    labels: Object.values(copy.stages),
    reachable: reachableScreens(furthest, answers),
    onSelect: show,
  };

  // Must stay below the hooks, because React needs the same hooks on each render.
  if (isComplete) {
    return (
      <CompletionDemo
        facts={{
          name: nickname,
          work: [job, work.industry.trim()].filter(Boolean).join(' · '),
          focus: focus.join('、'),
          about: about.trim(),
        }}
        avatar={avatar}
        voiceReady={voice === 'recorded'}
        onVoiceReady={(ready) => change({ voice: ready ? 'recorded' : 'idle' })}
        onBack={() => show(countedScreens - 1)}
        progress={progress}
      />
    );
  }
  // The key mounts a new `QuestionDemo` for each screen, so local state doesn't pass from one
  // question to the next.
  return (
    <>
      <QuestionDemo
        key={screen}
        screen={screen}
        answers={answers}
        onChange={change}
        onShow={show}
        avatar={avatar}
        onAvatarFile={pick}
        offeredWork={offeredWork}
        offeredTopics={offeredTopics}
        progress={progress}
      />
      {dialog}
    </>
  );
}
