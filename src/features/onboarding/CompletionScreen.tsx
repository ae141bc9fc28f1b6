/*
 * Turns the user's profile into short texts and shows them in the wizard's frame as the last
 * counted step. The wizard store supplies the topic labels and the way back, while the voiceprint
 * store tells whether a voice is saved. The start button replaces the history entry, so going back
 * doesn't lead to this screen again.
 */
import { useEffect } from 'react';
import { useNavigate } from 'react-router';
import { useStore } from 'zustand';
import type { DeclaredProfile, User } from '#features/account/user/user.ts';
import type { UserOnboardingRecord } from '#features/account/user/userOnboarding.ts';
import { hasSelfVoiceprint } from '#features/speakers/voiceprints/selfVoiceprint.ts';
import { useVoiceprintStore } from '#features/speakers/voiceprints/store.ts';
import { formatList } from '#i18n/formatList.ts';
import { useTranslation } from '#i18n/texts.ts';
import { appRoutes } from '#routing/paths.ts';
import { Button } from '#ui/base/Button.tsx';
import { ArrowRightIcon } from '#ui/icons/icons.ts';
import { OnboardingCompletionSummary } from './OnboardingCompletionSummary.tsx';
import { OnboardingWizardFrame } from './OnboardingWizardFrame.tsx';
import { profileValues } from './profileValues.ts';
import { countedScreens } from './screens.ts';
import { useOnboardingCopy } from './useOnboardingCopy.ts';
import { goBack, type WizardStore } from './wizardStore.ts';

/** Returns the user's profile as three short texts. */
function useProfileFacts(
  { occupation, industry, interests, interest_topics, personal_context }: DeclaredProfile,
  options: UserOnboardingRecord['interest_options'],
) {
  const { t } = useTranslation();
  // The label from the options wins. A topic that isn't among them gets its translated text.
  const topics = interest_topics.map(
    (id) => options.find(({ topic }) => topic === id)?.label ?? t(`onboard.topics.${id}`),
  );
  // Empty parts are dropped before joining, so an occupation without an industry gives "Designer"
  // and not "Designer · ". If both are missing, the text is empty and the summary leaves out that
  // row.
  return {
    work: [occupation, industry].filter(Boolean).join(' · '),
    focus: formatList([...topics, ...interests].filter(Boolean)),
    about: personal_context.trim(),
  };
}

interface CompletionScreenProps {
  store: WizardStore;
  user: User;
  /**
   * The path that the start button opens. With any path other than home, the summary gets no
   * button to record a voice, because that would lead away from the requested page.
   */
  returnTo: string;
}

/** The last screen of the onboarding. It asks no question. */
export function CompletionScreen({ store, user, returnTo }: CompletionScreenProps) {
  const { t } = useTranslation();
  const copy = useOnboardingCopy();
  const navigate = useNavigate();
  const { interestOptions } = useStore(store);
  const { items, load } = useVoiceprintStore();
  // `void` discards the result of `load`, because React would take a returned value for a cleanup
  // function.
  useEffect(() => void load({ force: true }), [load]);
  // Show the saved profile, because the user may have changed answers without submitting them.
  const profile = profileValues(user);

  // `useProfileFacts` is a hook, although it is called inside the JSX. No early return may come
  // before this one, or the order of the hooks would change between renders.
  return (
    <OnboardingWizardFrame
      stepKey={String(countedScreens)}
      progress={{ current: countedScreens, total: countedScreens, label: t('common.done') }}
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
        name={profile.display_name || copy.friend}
        avatarSrc={user.avatar_url}
        facts={useProfileFacts(profile, interestOptions)}
        voiceReady={hasSelfVoiceprint(items)}
        onRecordVoice={
          returnTo === appRoutes.home ? () => navigate(appRoutes.voiceprintCreate) : undefined
        }
      />
    </OnboardingWizardFrame>
  );
}
