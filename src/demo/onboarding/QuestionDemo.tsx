/*
 * Renders one question of the onboarding and decides whether the visitor may go on. The parent
 * owns the answers and the screen number; input flows up through `onChange`, and moves between
 * screens through `onShow`. "Next" submits the form, which checks the required answer first, while
 * skipping resets the answer and moves on without a check. Only the count of rejected attempts is
 * kept here.
 */
import { type FormEvent, type ReactNode, useState } from 'react';
import type { UserOnboardingRecord } from '#features/account/user/userOnboarding.ts';
import { BrandedTitle } from '#features/onboarding/BrandedTitle.tsx';
import { OnboardingIdentityFields } from '#features/onboarding/OnboardingIdentityFields.tsx';
import { OnboardingPersonalContextField } from '#features/onboarding/OnboardingPersonalContextField.tsx';
import type { OnboardingProgressProps } from '#features/onboarding/OnboardingProgress.tsx';
import { OnboardingSummaryPreview } from '#features/onboarding/OnboardingSummaryPreview.tsx';
import { OnboardingTopicPicker } from '#features/onboarding/OnboardingTopicPicker.tsx';
import { OnboardingWizardFrame } from '#features/onboarding/OnboardingWizardFrame.tsx';
import { OnboardingWorkFields } from '#features/onboarding/OnboardingWorkFields.tsx';
import { onboardingScreens } from '#features/onboarding/screens.ts';
import { useOnboardingCopy } from '#features/onboarding/useOnboardingCopy.ts';
import { useTranslation } from '#i18n/texts.ts';
import { Button } from '#ui/base/Button.tsx';
import { ArrowRightIcon } from '#ui/icons/icons.ts';
import { useToast } from '#ui/toast/useToast.ts';
import { type DemoAnswers, isAnswered } from './demoAnswers.ts';
import type { WorkOptions } from './offeredAnswers.ts';
import { VoiceDemo } from './VoiceDemo.tsx';

/**
 * The "Next" button is handed to the frame and stands outside the form element. This ID connects
 * the two, so the button still submits the form.
 */
const formId = 'onboarding-demo-form';

interface QuestionDemoProps {
  /** The index of the screen in `onboardingScreens`. */
  screen: number;
  answers: DemoAnswers;
  /**
   * Receives only the changed answers, which the parent has to merge into the others.
   */
  onChange: (change: Partial<DemoAnswers>) => void;
  onShow: (screen: number) => void;
  avatar?: string;
  onAvatarFile: (picture: File) => void;
  offeredWork: WorkOptions;
  offeredTopics: UserOnboardingRecord['interest_options'];
  progress: Omit<OnboardingProgressProps, 'current' | 'label'>;
}

/** Shows a screen of the onboarding that asks a question. */
export function QuestionDemo({
  screen,
  answers,
  onChange,
  onShow,
  avatar,
  onAvatarFile,
  offeredWork,
  offeredTopics,
  progress,
}: QuestionDemoProps) {
  const { t } = useTranslation();
  const copy = useOnboardingCopy();
  const showToast = useToast();
  /** How often the visitor has pressed "Next" without giving the required answer. */
  const [rejections, setRejections] = useState(0);
  // The cast holds only for screens that have a title in `copy.titles` and an entry in `fields`.
  // The closing screen is not rendered here.
  const key = onboardingScreens[screen] as keyof typeof copy.titles;
  const { name, voice, work, topics, about } = answers;

  // Any new input clears the rejected attempts, so the fields no longer get a count that belongs
  // to an older answer.
  function change(changed: Partial<DemoAnswers>): void {
    setRejections(0);
    onChange(changed);
  }

  function submit(event: FormEvent): void {
    // Without this, the browser would submit the form itself and load the page again.
    event.preventDefault();
    // A recording has to be stopped before the visitor goes on. The "Next" button is disabled
    // under the same condition.
    if (voice === 'recording') return;
    if (!isAnswered(screen, answers)) {
      // The name field takes no `invalidAttempt`, so a message reports the missing name. The work
      // and topic fields get the count instead; it grows with each attempt, so a second failure
      // differs from the first.
      if (key === 'welcome') showToast(t('onboard.required'), 'error');
      else setRejections(rejections + 1);
      return;
    }
    // Removes outer spaces before the answer is kept, so " Designer " becomes "Designer".
    // `isAnswered` has already made sure that neither text is blank.
    if (key === 'work') {
      const { occupation, industry } = work;
      onChange({ work: { occupation: occupation.trim(), industry: industry.trim() } });
    }
    onShow(screen + 1);
  }

  // The answers to reset when a screen is skipped. Screens without an entry can't be skipped,
  // which includes all screens with a required answer.
  const skips: Partial<Record<typeof key, Partial<DemoAnswers>>> = {
    voice: { voice: 'idle' },
    about: { about: '' },
  };
  const skipped = skips[key];

  // Functions rather than elements, so only the fields of the current screen are created.
  const fields: Record<typeof key, () => ReactNode> = {
    welcome: () => (
      <OnboardingIdentityFields
        name={name}
        onNameChange={(typed) => change({ name: typed })}
        avatarName={name || copy.friend}
        avatarSrc={avatar}
        onAvatarFile={onAvatarFile}
      />
    ),
    voice: () => <VoiceDemo voice={voice} onChange={(next) => change({ voice: next })} />,
    summary: () => <OnboardingSummaryPreview />,
    // `field` names the one property that changed; the spread keeps the other one.
    work: () => (
      <OnboardingWorkFields
        options={offeredWork}
        values={work}
        onChange={(field, value) => change({ work: { ...work, [field]: value } })}
        invalidAttempt={rejections}
      />
    ),
    interests: () => (
      <OnboardingTopicPicker
        options={offeredTopics}
        selected={topics}
        onChange={(selected) => change({ topics: selected })}
        invalidAttempt={rejections}
      />
    ),
    about: () => (
      <OnboardingPersonalContextField value={about} onChange={(text) => change({ about: text })} />
    ),
  };

  return (
    <OnboardingWizardFrame
      stepKey={key}
      progress={{
        ...progress,
        current: screen + 1,
        label: `${screen + 1} / ${progress.total} · ${copy.stages[key]}`,
      }}
      title={<BrandedTitle text={copy.titles[key]} />}
      onSkip={
        skipped &&
        (() => {
          // Discards what was entered, so a text typed before skipping doesn't appear in the
          // summary.
          onChange(skipped);
          onShow(screen + 1);
        })
      }
      previous={
        screen > 0 ? { label: t('onboard.previous'), onClick: () => onShow(screen - 1) } : undefined
      }
      next={
        <Button type="submit" form={formId} size="lg" disabled={voice === 'recording'}>
          {t(key === 'about' ? 'common.done' : 'onboard.next')}
          <ArrowRightIcon size={16} />
        </Button>
      }
    >
      <form id={formId} noValidate className="contents" onSubmit={submit}>
        {fields[key]()}
      </form>
    </OnboardingWizardFrame>
  );
}
