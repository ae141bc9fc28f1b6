/*
 * Shows the last screen of the onboarding, a summary of what was entered, and leads out of the
 * wizard. The values come from the wizard store, the picture from the user, and the voiceprints
 * from a store of their own that is loaded on mount.
 */
import { useEffect } from 'react';
import { useNavigate } from 'react-router';
import { useStore } from 'zustand';
import { appRoutes } from '#app/paths.ts';
import { hasSelfVoiceprint } from '#speakers/selfVoiceprint.ts';
import { useVoiceprintStore } from '#speakers/voiceprintStore.ts';
import type { User } from '#transport/session/user.ts';
import { Button } from '#ui/base/Button.tsx';
import { useTranslation } from '#ui/i18n/texts.ts';
import { ArrowRightIcon } from '#ui/icons/icons.ts';
import { OnboardingCompletionSummary } from './OnboardingCompletionSummary.tsx';
import { OnboardingWizardFrame } from './OnboardingWizardFrame.tsx';
import { onboardingScreens } from './screens.ts';
import { useOnboardingCopy } from './useOnboardingCopy.ts';
import { useProfileFacts } from './useProfileFacts.ts';
import { goBack, type WizardStore } from './wizardStore.ts';

/**
 * One less than there are screens, as 'complete' is not a step: of five screens four count, and
 * the progress here reads 4 of 4.
 */
const total = onboardingScreens.length - 1;

interface CompletionScreenProps {
  store: WizardStore;
  user: User;
  returnTo: string;
}

/** Ends the onboarding: nothing is asked any more. */
export function CompletionScreen({ store, user, returnTo }: CompletionScreenProps) {
  const { t } = useTranslation();
  const copy = useOnboardingCopy();
  // Going on to returnTo replaces the history entry, so the browser's back button does not reopen
  // this screen. The way to the voiceprint page adds an entry instead.
  const navigate = useNavigate();
  const { values, interestOptions } = useStore(store);
  const { items, load } = useVoiceprintStore();
  // The void drops the promise, which React would otherwise take for a cleanup function.
  useEffect(() => void load({ force: true }), [load]);

  // useProfileFacts is a hook called within this markup, so no early return may be put before it.
  return (
    <OnboardingWizardFrame
      stepKey={String(total)}
      progress={{ current: total, total, label: t('common.done') }}
      title={copy.complete}
      previous={{ label: t('onboard.previous'), onClick: () => goBack(store) }}
      next={
        <Button
          size="lg"
          data-onboarding-next
          onClick={() => navigate(returnTo, { replace: true })}
        >
          {copy.start}
          <ArrowRightIcon size={16} />
        </Button>
      }
    >
      <OnboardingCompletionSummary
        name={values.display_name || copy.friend}
        avatarSrc={user.avatar_url}
        facts={useProfileFacts(values, interestOptions)}
        voiceReady={hasSelfVoiceprint(items)}
        onRecordVoice={() => navigate(appRoutes.voiceprintCreate)}
      />
    </OnboardingWizardFrame>
  );
}
