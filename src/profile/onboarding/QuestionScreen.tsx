/*
 * Draws one question screen inside the wizard's frame and saves it on the way to the next. What is
 * entered, saved or failed lives in the wizard store, which the fields share. The question form's
 * submit, the skip button and the voice screen without a recording all end in saveScreen, while a
 * recorded voice is sent through the form of VoiceFields. Going back touches the store alone.
 */
import type { FormEvent } from 'react';
import { useStore } from 'zustand';
import { MAX_DISPLAY_NAME_LENGTH } from '#transport/session/displayName.ts';
import type { User } from '#transport/session/user.ts';
import { Button } from '#ui/base/Button.tsx';
import { useTranslation } from '#ui/i18n/texts.ts';
import { ArrowRightIcon } from '#ui/icons/icons.ts';
import { ErrorNotice } from '#ui/status/ErrorNotice.tsx';
import { BrandedTitle } from './BrandedTitle.tsx';
import { OnboardingWizardFrame } from './OnboardingWizardFrame.tsx';
import { QuestionFields } from './QuestionFields.tsx';
import { saveScreen } from './saveScreen.ts';
import { onboardingScreens, type OnboardingScreen } from './screens.ts';
import { useOnboardingCopy } from './useOnboardingCopy.ts';
import { VoiceFields } from './VoiceFields.tsx';
import { goBack, isLocked, type Wizard } from './wizardStore.ts';

/**
 * The next button is handed to the frame and stands outside the forms, so it finds its form by
 * this id. Button and form must name the same one.
 */
const formId = 'onboarding-form';
const voiceFormId = 'onboarding-voice-save';
/**
 * The screen 'complete' is not counted: with five screens the first one reads 1 / 4.
 */
const total = onboardingScreens.length - 1;

interface QuestionScreenProps {
  wizard: Wizard;
  screen: Exclude<OnboardingScreen, 'complete'>;
  user: User;
}

/** A screen on the way, with the buttons that lead back and on. */
export function QuestionScreen({ wizard, screen, user }: QuestionScreenProps) {
  const { t } = useTranslation();
  const copy = useOnboardingCopy();
  const state = useStore(wizard.store);
  const { saving, error, voice } = state;
  // Counts from 0, so what is displayed adds one: place 1 of four steps reads 2 / 4. At place 0
  // there is no button back.
  const place = onboardingScreens.indexOf(screen);
  const locked = isLocked(state);
  const canSkip = screen === 'voice' || screen === 'about';
  const hasVoice = voice.phase === 'recorded';

  // Without preventDefault the browser would send the form itself and load the page anew. The form
  // has noValidate, so the browser's own checks do not hold a submit back.
  function submit(event: FormEvent): void {
    event.preventDefault();
    void saveScreen(wizard);
  }

  // With no recording on the voice screen there is nothing to submit, so a press saves directly.
  // The 'submit' stays a literal type, because a plain string would not do for a button's type.
  const goesOnBy =
    screen === 'voice' && !hasVoice
      ? { onClick: () => saveScreen(wizard) }
      : { type: 'submit' as const, form: hasVoice ? voiceFormId : formId };

  return (
    <OnboardingWizardFrame
      stepKey={String(place)}
      progress={{
        current: place + 1,
        total,
        label: `${place + 1} / ${total} · ${copy.stages[screen]}`,
      }}
      title={<BrandedTitle text={copy.titles[screen]} />}
      onSkip={canSkip ? () => saveScreen(wizard, { skipping: true }) : undefined}
      skipDisabled={locked}
      previous={
        place > 0
          ? {
              label: t('onboard.previous'),
              onClick: () => goBack(wizard.store),
              disabled: locked,
            }
          : undefined
      }
      next={
        // Else the press that leads to a form would send that form too.
        <Button
          key={screen}
          {...goesOnBy}
          size="lg"
          data-onboarding-next
          loading={saving || voice.busy}
          disabled={voice.phase === 'recording' || (hasVoice && !voice.ready)}
        >
          {t(screen === 'about' ? 'common.done' : 'onboard.next')}
          <ArrowRightIcon size={16} />
        </Button>
      }
    >
      {screen === 'voice' ? (
        <VoiceFields store={wizard.store} formId={voiceFormId} />
      ) : (
        <form id={formId} noValidate onSubmit={submit}>
          <QuestionFields store={wizard.store} screen={screen} user={user} />
        </form>
      )}
      {error && <ErrorNotice message={t(error, { max: MAX_DISPLAY_NAME_LENGTH })} />}
    </OnboardingWizardFrame>
  );
}
