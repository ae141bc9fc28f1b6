/*
 * Combines the signed-in user's name and picture from the auth store with the growth given by the
 * caller, and passes progress on as undefined, not as zero, while growth is unknown.
 */
import { useAuthStore } from '#features/account/session/authStore.ts';
import { getUserDisplayNameOrUsername } from '#features/account/user/displayName.ts';
import type { AccountGrowth } from '#features/growth/accountGrowth.ts';
import { XpRing } from './XpRing.tsx';

/** Shows the user's picture and their progress to the next level. */
export function AccountXpRing({ growth, size }: { growth?: AccountGrowth; size: number }) {
  const user = useAuthStore((session) => session.user);
  return (
    <XpRing
      name={getUserDisplayNameOrUsername(user)}
      picture={user?.avatar_url}
      progress={growth?.progress}
      size={size}
    />
  );
}
