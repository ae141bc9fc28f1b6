/*
 * Puts together the account section: the profile, the ways to sign in and the buttons for leaving.
 * The parts read the user from the shared auth store. Without a user, a failure view with a retry
 * replaces the profile and the sign-in section, while the buttons for leaving stay. Local state
 * here opens the editing and deletion sheets.
 */
import { useState } from 'react';
import { useAuthStore } from '#features/account/session/authStore.ts';
import { useConfirmedLogout } from '#features/account/session/useConfirmedLogout.ts';
import { getUserDisplayNameOrUsername } from '#features/account/user/displayName.ts';
import { useTranslation } from '#i18n/texts.ts';
import { LoadFailedView } from '#ui/status/LoadFailedView.tsx';
import { useToast } from '#ui/toast/useToast.ts';
import { AvatarPicker } from '../AvatarPicker.tsx';
import { AvatarUploadDialog } from '../AvatarUploadDialog.tsx';
import { SettingsProfileCard } from '../SettingsProfileCard.tsx';
import { AccountDeletion } from './AccountDeletion.tsx';
import { AccountExits } from './AccountExits.tsx';
import { NicknameSheet } from './NicknameSheet.tsx';
import { SignInSection } from './SignInSection.tsx';

/** Shows the user's picture. A click lets them choose another one. */
function OwnAvatar() {
  const { t } = useTranslation();
  const showToast = useToast();
  const user = useAuthStore((session) => session.user);
  // Set by the picker and handed to the upload dialog. Closing the dialog clears it, so undefined
  // means that no picture is waiting.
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

function OwnProfile() {
  const { t } = useTranslation();
  const user = useAuthStore((session) => session.user);
  // The sheet is mounted even while closed, which lets it keep a name that was typed but not
  // saved.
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

export function AccountPanel() {
  const { t } = useTranslation();
  // The error matters only when there is no user. If a user is present, a failed reload does not
  // take the panel away.
  const { user, error, loadMe } = useAuthStore();
  // The hook returns the function that asks and the dialog it asks in. The dialog has to be
  // rendered below, or the question could not appear.
  const [logout, logoutDialog] = useConfirmedLogout();
  // Opens the sheet and nothing more; the account is untouched until its last step.
  const [deleting, setDeleting] = useState(false);
  return (
    <>
      {user ? (
        <>
          <OwnProfile />
          <SignInSection />
        </>
      ) : (
        <LoadFailedView cause={error} onRetry={loadMe} />
      )}
      <AccountExits
        texts={{
          logout: t('settings.logout'),
          deletion: t('settings.deleteAccount'),
          deletionHint: t('settings.deleteAccountDescription'),
        }}
        onLogout={logout}
        onDelete={() => setDeleting(true)}
      />
      {logoutDialog}
      <AccountDeletion open={deleting} onClose={() => setDeleting(false)} />
    </>
  );
}
