import { useAuthStore } from '#features/account/session/authStore.ts';

/** Whether the visitor has an account open here. One that is still being taken up counts: these pages don't wait for it. */
export const useHasSession = (): boolean =>
  useAuthStore(({ authed, bootstrapping }) => authed || bootstrapping);
