/*
 * Places the avatar picker beside the field for the display name. Both are controlled by the
 * parent, which receives each edit and the picked file and passes the new values back as props.
 */
import type { ReactNode } from 'react';
import { DisplayNameField } from '#features/account/DisplayNameField.tsx';
import { AvatarPicker } from '#features/settings/AvatarPicker.tsx';
import { useTranslation } from '#i18n/texts.ts';

interface OnboardingIdentityFieldsProps {
  name: string;
  onNameChange: (name: string) => void;
  /**
   * The name for the avatar, kept apart from `name` so that it needn't follow the text in the
   * field.
   */
  avatarName: string;
  avatarSrc?: string;
  /**
   * Receives the picked file. This component neither stores nor uploads it.
   */
  onAvatarFile: (picture: File) => void;
  /** Why the name is invalid. */
  error?: ReactNode;
}

export function OnboardingIdentityFields({
  name,
  onNameChange,
  avatarName,
  avatarSrc,
  onAvatarFile,
  error,
}: OnboardingIdentityFieldsProps) {
  const { t } = useTranslation();
  return (
    <div className="flex items-center gap-5">
      <AvatarPicker
        label={t('onboard.setAvatar')}
        name={avatarName}
        src={avatarSrc}
        size={88}
        onPick={onAvatarFile}
      />
      <DisplayNameField
        className="h-12 text-lg"
        aria-label={t('onboard.placeholder')}
        placeholder={t('onboard.placeholder')}
        required
        error={error}
        value={name}
        onChange={(event) => onNameChange(event.target.value)}
      />
    </div>
  );
}
