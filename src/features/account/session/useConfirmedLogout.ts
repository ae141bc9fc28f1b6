import type { ReactElement } from 'react';
import { isDesktopHost } from '#hosts/facts.ts';
import { appCallbacks } from '#transport/appCallbacks.ts';
import { confirmLosses } from '#transport/session/confirmLosses.ts';
import { impersonatedUserId } from '#transport/session/currentUser.ts';
import { accessTokenUserId } from '#transport/session/tokens.ts';
import { useTranslation } from '#i18n/texts.ts';
import { useConfirm } from '#ui/sheet/useConfirm.tsx';
import { useAuthStore } from './authStore.ts';

/**
 * Returns a function that asks the user whether to sign out, and the dialog, which the calling component must render.
 */
export function useLogoutConfirmation(): [ask: () => Promise<boolean>, dialog: ReactElement] {
  const { t } = useTranslation();
  const [confirm, dialog] = useConfirm();
  const ask = async () => {
    const userId = accessTokenUserId();
    const hasVideos = userId !== undefined && (await appCallbacks.hasUnsentVideos(userId));
    return confirmLosses([userId, impersonatedUserId()], ({ isRecorded, hasWords }) => {
      const isUnsent = hasVideos || appCallbacks.hasUnsentRecordings();
      const notes = [
        isRecorded && t('userMenu.logoutRecording'),
        isUnsent && t('userMenu.logoutUnsentRecordings'),
        hasWords && t('userMenu.logoutUnsavedWords'),
      ].filter(Boolean);
      if (notes.length === 0) notes.push(t('userMenu.logoutConfirmDescription'));
      if (isDesktopHost()) notes.push(t('userMenu.logoutRecordingFolder'));
      return confirm({
        title: t('userMenu.logoutConfirmTitle'),
        description: notes.join(' '),
        confirmLabel: t('userMenu.logout'),
        danger: isRecorded || hasWords,
      });
    });
  };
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
