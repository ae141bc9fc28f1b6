import type { ReactElement } from 'react';
import { useTranslation } from '#i18n/texts.ts';
import { useConfirm } from '#ui/sheet/useConfirm.tsx';
import { useAuthStore } from './authStore.ts';

/**
 * Returns a function that asks the user whether to sign out, and the dialog, which the calling component must render.
 */
export function useLogoutConfirmation(): [ask: () => Promise<boolean>, dialog: ReactElement] {
  const { t } = useTranslation();
  const [confirm, dialog] = useConfirm();
  const ask = () =>
    confirm({
      title: t('userMenu.logoutConfirmTitle'),
      description: t('userMenu.logoutConfirmDescription'),
      confirmLabel: t('userMenu.logout'),
    });
  return [ask, dialog];
}

/**
 * Returns a function that signs the user out after a confirmation, and the dialog, which the calling component must
 * render.
 */
export function useConfirmedLogout(): [logout: () => Promise<void>, dialog: ReactElement] {
  const [ask, dialog] = useLogoutConfirmation();

  async function logout(): Promise<void> {
    if (await ask()) await useAuthStore.getState().signOut();
  }
  return [logout, dialog];
}
