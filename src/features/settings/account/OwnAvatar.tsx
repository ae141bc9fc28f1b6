/*
 * Connects the picture picker to the upload dialog through one piece of local state.
 */
import { useState } from 'react';
import { useAuthStore } from '#features/account/session/authStore.ts';
import { getUserDisplayNameOrUsername } from '#features/account/user/displayName.ts';
import { useTranslation } from '#texts/texts.ts';
import { useToast } from '#ui/toast/useToast.ts';
import { AvatarPicker } from '../AvatarPicker.tsx';
import { AvatarUploadDialog } from '../AvatarUploadDialog.tsx';

/** The user's picture, a press on which chooses another one. */
export function OwnAvatar() {
  const { t } = useTranslation();
  const showToast = useToast();
  // May be missing, hence the optional access to the picture below.
  const user = useAuthStore((session) => session.user);
  // Picking a file sets it and closing the dialog clears it. onSaved only shows a toast; the
  // picture on display changes when the user in the store does.
  const [file, setFile] = useState<File>();

  return (
    <>
      <AvatarPicker
        label={t('settings.changeAvatar')}
        name={getUserDisplayNameOrUsername(user)}
        src={user?.avatar_url}
        size={56}
        onPick={setFile}
      />
      <AvatarUploadDialog
        file={file}
        onClose={() => setFile(undefined)}
        onSaved={() => showToast(t('common.saved'), 'success')}
      />
    </>
  );
}
