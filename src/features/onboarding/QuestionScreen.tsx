/*
 * Draws one onboarding screen and connects its buttons to the wizard store. The next button
 * submits a form by its id, which leads through `save` to `saveScreen`, and that moves the store
 * to another screen. A recorded voiceprint takes a different path: the button then submits the
 * recorder's form. Failed requests appear as a toast, while an `error` in the store is shown
 * within the screen.
 */
import { type FormEvent, useRef } from 'react';
import { useStore } from 'zustand';
import { useAuthStore } from '#features/account/session/authStore.ts';
import type { User } from '#features/account/user/user.ts';
import { useTranslation } from '#i18n/texts.ts';
import { Button } from '#ui/base/Button.tsx';
import { ArrowRightIcon } from '#ui/icons/icons.ts';
import { StillWhileSaving } from '#ui/saving/StillWhileSaving.tsx';
import { ErrorNotice } from '#ui/status/ErrorNotice.tsx';
import { useErrorToast } from '#ui/toast/useErrorToast.ts';
import { BrandedTitle } from './BrandedTitle.tsx';
import { loadWizard } from './loadWizard.ts';
import { OnboardingVoiceIntro } from './OnboardingVoiceIntro.tsx';
import { OnboardingWizardFrame } from './OnboardingWizardFrame.tsx';
import { QuestionFields } from './QuestionFields.tsx';
import { saveScreen } from './saveScreen.ts';
import { type OnboardingScreen, countedScreens, onboardingScreens } from './screens.ts';
import { useOnboardingCopy } from './useOnboardingCopy.ts';
import { VoiceFields } from './VoiceFields.tsx';
import { type WizardStore, goBack, isLocked } from './wizardStore.ts';

/**
 * The next button names one of these ids in its `form` attribute, so it needn't be inside the
 * form. Both forms exist on the voice screen, so the ids must differ.
 */
const formId = 'onboarding-form';
const voiceFormId = 'onboarding-voice-save';

interface QuestionScreenProps {
  store: WizardStore;
  screen: Exclude<OnboardingScreen, 'complete'>;
  user: User;
  returnTo: string;
}

/** Shows a screen of the onboarding, with buttons to the previous and the next one. */
export function QuestionScreen({ store, screen, user, returnTo }: QuestionScreenProps) {
  const { t } = useTranslation();
  const copy = useOnboardingCopy();
  const reportFailure = useErrorToast();
  // Takes back the message of the last failed save. It starts as an empty function so that the
  // first save can call it too, and it is a ref because changing it needs no new render.
  const takeBackFailure = useRef(() => {});
  const state = useStore(store);
  const { saving, voice, error } = state;
  // Counts from 0, so the progress adds 1: index 2 is shown as 3. Index 0 has no previous screen
  // and offers another account instead.
  const screenIndex = onboardingScreens.indexOf(screen);
  const locked = isLocked(state);
  // On 'about', skipping sends an empty text if the service still waits for that step. On 'voice'
  // it only moves on.
  const canSkip = screen === 'voice' || screen === 'about';
  // Until something is recorded, the next button submits the ordinary form and moves on without a
  // voiceprint. Afterwards it submits the recorder's form, and stays disabled until the recorder
  // is ready.
  const hasVoice = voice.phase === 'recorded';

  // Input that is missing or invalid doesn't throw: `saveScreen` notes it in the store and
  // returns. The catch is for saves that failed on the way.
  async function save({ skipping = false } = {}): Promise<void> {
    takeBackFailure.current();
    try {
      await saveScreen(store, { skipping });
    } catch (failure) {
      const message = t('common.saveFailed');
      takeBackFailure.current = reportFailure(failure, { message });
    }
  }

  function submit(event: FormEvent): void {
    // Otherwise the browser would submit the form itself and load the page again.
    event.preventDefault();
    void save();
  }

  return (
    <OnboardingWizardFrame
      stepKey={String(screenIndex)}
      progress={{
        current: screenIndex + 1,
        total: countedScreens,
        label: `${screenIndex + 1} / ${countedScreens} · ${copy.stages[screen]}`,
      }}
      title={<BrandedTitle text={copy.titles[screen]} />}
      onUseOtherAccount={
        screenIndex === 0 ? () => void useAuthStore.getState().signOut(returnTo) : undefined
      }
      onSkip={canSkip ? () => save({ skipping: true }) : undefined}
      skipDisabled={locked}
      previous={
        screenIndex > 0
          ? { label: t('onboard.previous'), onClick: () => goBack(store), disabled: locked }
          : undefined
      }
      next={
        <Button
          type="submit"
          form={hasVoice ? voiceFormId : formId}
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
      {/* The voiceprint recorder contains a form, and HTML doesn't allow nested forms. */}
      {screen === 'voice' && (
        <OnboardingVoiceIntro>
          <VoiceFields store={store} formId={voiceFormId} />
        </OnboardingVoiceIntro>
      )}
      <form id={formId} noValidate className="contents" onSubmit={submit}>
        <StillWhileSaving saving={saving}>
          {screen !== 'voice' && <QuestionFields store={store} screen={screen} user={user} />}
        </StillWhileSaving>
      </form>
      {/* The welcome screen shows the error at its name field. */}
      {screen !== 'welcome' && error && (
        <ErrorNotice message={t(error)} onRetry={() => loadWizard(store)} />
      )}
    </OnboardingWizardFrame>
  );
}
