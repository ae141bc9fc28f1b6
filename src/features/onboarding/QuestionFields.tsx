import { useStore } from 'zustand';
import { MAX_DISPLAY_NAME_LENGTH } from '#features/account/user/displayName.ts';
import type { DeclaredProfile, User } from '#features/account/user/user.ts';
import { useTranslation } from '#texts/texts.ts';
import { OnboardingPersonalContextField } from './OnboardingPersonalContextField.tsx';
import { OnboardingSummaryPreview } from './OnboardingSummaryPreview.tsx';
import { OnboardingTopicPicker } from './OnboardingTopicPicker.tsx';
import { OnboardingWorkFields } from './OnboardingWorkFields.tsx';
import { OwnIdentityFields } from './OwnIdentityFields.tsx';
import type { OnboardingScreen } from './screens.ts';
import { type WizardStore, changeValues } from './wizardStore.ts';

interface QuestionFieldsProps {
  store: WizardStore;
  screen: Exclude<OnboardingScreen, 'voice' | 'complete'>;
  user: User;
}

/** What a screen asks for, filled with what the user has entered. */
export function QuestionFields({ store, screen, user }: QuestionFieldsProps) {
  const { t, language } = useTranslation();
  const { values, error, interestOptions, workOptions, rejections } = useStore(store);
  const change = (changes: Partial<DeclaredProfile>) => changeValues(store, changes);

  switch (screen) {
    case 'welcome':
      return (
        <OwnIdentityFields
          name={values.display_name}
          avatarSrc={user.avatar_url}
          error={error && <span role="alert">{t(error, { max: MAX_DISPLAY_NAME_LENGTH })}</span>}
          onNameChange={(display_name) => change({ display_name })}
        />
      );
    case 'summary':
      return <OnboardingSummaryPreview />;
    case 'work':
      return (
        <OnboardingWorkFields
          options={workOptions?.language === language ? workOptions : undefined}
          values={values}
          onChange={(field, value) => change({ [field]: value })}
          invalidAttempt={rejections}
        />
      );
    case 'interests':
      return (
        <OnboardingTopicPicker
          options={interestOptions}
          selected={values.interest_topics}
          onChange={(interest_topics) => change({ interest_topics })}
          invalidAttempt={rejections}
        />
      );
    case 'about':
      return (
        <OnboardingPersonalContextField
          value={values.personal_context}
          onChange={(personal_context) => change({ personal_context })}
        />
      );
  }
}
