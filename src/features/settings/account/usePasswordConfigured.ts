import { accountApi } from '#features/account/api.ts';
import { useAuthStore } from '#features/account/session/authStore.ts';
import { useLoaded } from '#ui/status/useLoaded.ts';

/** Whether the account has a password. */
export const usePasswordConfigured = () =>
  useLoaded(
    useAuthStore(({ user }) => user?.id),
    async () => (await accountApi.getPasswordStatus()).configured,
  );
