/*
 * Connects the profile card to the user in the auth store and to the sheet that edits the name.
 */
import { useState } from 'react';
import { useAuthStore } from '#features/account/session/authStore.ts';
import { getUserDisplayNameOrUsername } from '#features/account/user/displayName.ts';
import { useTranslation } from '#texts/texts.ts';
import { SettingsProfileCard } from '../SettingsProfileCard.tsx';
import { NicknameSheet } from './NicknameSheet.tsx';
import { OwnAvatar } from './OwnAvatar.tsx';

export function OwnProfile() {
  const { t } = useTranslation();
  const user = useAuthStore((session) => session.user);
  // Passed to the sheet as open. Mounting the sheet only on demand would lose text that was typed
  // but not saved, as that lives in the sheet's own state.
  const [editing, setEditing] = useState(false);
  return (
    <>
      <SettingsProfileCard
        name={getUserDisplayNameOrUsername(user)}
        avatar={<OwnAvatar />}
        editLabel={t('settings.editNickname')}
        onEdit={() => setEditing(true)}
      />
      <NicknameSheet open={editing} onClose={() => setEditing(false)} />
    </>
  );
}
