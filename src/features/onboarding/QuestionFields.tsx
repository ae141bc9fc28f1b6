/*
 * Picks the fields for a screen and connects them to the wizard store. Answers are read from the
 * store, and an edit goes back through `changeValues`, so the fields hold no copy of their own.
 * The picture is the exception: it stays in local state and goes to the upload dialog.
 */
import { type ReactNode, useState } from 'react';
import { useStore } from 'zustand';
import { MAX_DISPLAY_NAME_LENGTH } from '#features/account/user/displayName.ts';
import type { DeclaredProfile, User } from '#features/account/user/user.ts';
import { AvatarUploadDialog } from '#features/settings/AvatarUploadDialog.tsx';
import { useTranslation } from '#i18n/texts.ts';
import { OnboardingIdentityFields } from './OnboardingIdentityFields.tsx';
import { OnboardingPersonalContextField } from './OnboardingPersonalContextField.tsx';
import { OnboardingSummaryPreview } from './OnboardingSummaryPreview.tsx';
import { OnboardingTopicPicker } from './OnboardingTopicPicker.tsx';
import { OnboardingWorkFields } from './OnboardingWorkFields.tsx';
import type { OnboardingScreen } from './screens.ts';
import { type WizardStore, changeValues } from './wizardStore.ts';

interface OwnIdentityFieldsProps {
  name: string;
  avatarSrc?: string;
  onNameChange: (name: string) => void;
  error?: ReactNode;
}

/** Lets the user enter a name, and choose a picture that is uploaded at once. */
function OwnIdentityFields({ name, ...fields }: OwnIdentityFieldsProps) {
  // Choosing a file hands it to the dialog, and closing the dialog clears it again. The file never
  // becomes part of the answers.
  const [picture, setPicture] = useState<File>();
  return (
    <>
      <OnboardingIdentityFields
        {...fields}
        name={name}
        avatarName={name.trim()}
        onAvatarFile={setPicture}
      />
      <AvatarUploadDialog file={picture} onClose={() => setPicture(undefined)} />
    </>
  );
}

interface QuestionFieldsProps {
  store: WizardStore;
  /**
   * Leaves out the two screens that have no case in the switch below.
   */
  screen: Exclude<OnboardingScreen, 'voice' | 'complete'>;
  user: User;
}

/** Shows the fields of a screen with the user's answers. */
export function QuestionFields({ store, screen, user }: QuestionFieldsProps) {
  const { t, language } = useTranslation();
  const { values, error, interestOptions, workOptions, rejections } = useStore(store);
  // A field passes only the keys that it edits, such as `{ industry: 'Media' }`.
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
    // Suggestions are texts in one language. After a switch to another language the old ones are
    // held back, and the user can type until matching ones arrive.
    case 'work':
      return (
        <OnboardingWorkFields
          options={workOptions?.language === language ? workOptions : undefined}
          values={values}
          onChange={(field, value) => change({ [field]: value })}
          invalidAttempt={rejections}
        />
      );
    // A missing choice arrives here as a higher `rejections` count, not as an `error` text.
    case 'interests':
      return (
        <OnboardingTopicPicker
          options={interestOptions}
          selected={values.interest_topics}
          onChange={(interest_topics) => change({ interest_topics })}
          invalidAttempt={rejections}
        />
      );
    // Gets no count of rejections, because `saveScreen` accepts an empty text here.
    case 'about':
      return (
        <OnboardingPersonalContextField
          value={values.personal_context}
          onChange={(personal_context) => change({ personal_context })}
        />
      );
  }
}
