import { accountApi } from '#features/account/api.ts';
import { useAuthStore } from '#features/account/session/authStore.ts';
import { withDisplayName } from '#features/account/user/displayName.ts';
import { sessionChanged } from '#transport/http/httpFailure.ts';
import { sessionGuard } from '#transport/session/generation.ts';

/**
 * Changes the user's name. The request contains the whole profile, so the newest profile is loaded first: another
 * device may have changed it.
 */
export async function rename(name: string): Promise<void> {
  const isSameSession = sessionGuard();
  const user = await accountApi.getMe();
  if (!isSameSession()) throw sessionChanged();
  await useAuthStore.getState().updateMe({ declared_profile: withDisplayName(user, name) });
}
