import { accountApi } from '#features/account/api.ts';
import { useAuthStore } from '#features/account/session/authStore.ts';
import { withDisplayName } from '#features/account/user/displayName.ts';
import { sessionChanged } from '#transport/http/httpFailure.ts';
import { sessionGuard } from '#transport/session/generation.ts';

/** The profile is sent as a whole, and another device may have changed the rest of it since it was loaded. */
export async function rename(name: string): Promise<void> {
  const isSameSession = sessionGuard();
  const user = await accountApi.getMe();
  if (!isSameSession()) throw sessionChanged();
  await useAuthStore.getState().updateMe({ declared_profile: withDisplayName(user, name) });
}
