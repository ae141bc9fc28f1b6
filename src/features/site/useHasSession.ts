import { useAuthStore } from '#features/account/session/authStore.ts';

/**
 * Whether the visitor is signed in. Also true while the session is being restored, because public pages don't wait for
 * that.
 */
export const useHasSession = (): boolean =>
  useAuthStore(({ authed, bootstrapping }) => authed || bootstrapping);
