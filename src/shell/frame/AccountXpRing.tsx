import type { AccountGrowth } from '#features/growth/accountGrowth.ts';
import { useAuthStore } from '#features/account/session/authStore.ts';
import { getUserDisplayNameOrUsername } from '#features/account/user/displayName.ts';
import { XpRing } from './XpRing.tsx';

/** The user's own picture and progress. */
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
