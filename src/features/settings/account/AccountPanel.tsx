import { useAuthStore } from '#features/account/session/authStore.ts';
import { useConfirmedLogout } from '#features/account/session/useConfirmedLogout.ts';
import { Button } from '#ui/base/Button.tsx';
import { useTranslation } from '#texts/texts.ts';
import { LogOutIcon } from '#ui/icons/icons.ts';
import { LoadFailedView } from '#ui/status/LoadFailedView.tsx';
import { AccountDeletion } from './AccountDeletion.tsx';
import { OwnProfile } from './OwnProfile.tsx';
import { SignInSection } from './SignInSection.tsx';

export function AccountPanel() {
  const { t } = useTranslation();
  const { user, error, loadMe } = useAuthStore();
  const [logout, logoutDialog] = useConfirmedLogout();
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
      <footer className="grid justify-items-start gap-6">
        <Button variant="secondary" aria-haspopup="dialog" onClick={logout}>
          <LogOutIcon size={16} />
          {t('settings.logout')}
        </Button>
        {logoutDialog}
        <AccountDeletion />
      </footer>
    </>
  );
}
