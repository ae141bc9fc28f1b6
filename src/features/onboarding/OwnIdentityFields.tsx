import { type ReactNode, useState } from 'react';
import { AvatarUploadDialog } from '#features/settings/AvatarUploadDialog.tsx';
import { OnboardingIdentityFields } from './OnboardingIdentityFields.tsx';

interface OwnIdentityFieldsProps {
  name: string;
  avatarSrc?: string;
  onNameChange: (name: string) => void;
  error?: ReactNode;
}

/** The user's name, and a picture that is stored as soon as it is chosen. */
export function OwnIdentityFields({ name, ...fields }: OwnIdentityFieldsProps) {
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
