import type { AccountGrowth } from '#features/home/accountGrowth.ts';
import { useAuthStore } from '#features/account/session/authStore.ts';
import { getUserDisplayNameOrUsername } from '#features/account/user/displayName.ts';
import { Avatar } from '#ui/status/Avatar.tsx';

const sweep = (progress: number) =>
  `conic-gradient(rgb(var(--vl-chart-energy-start)), rgb(var(--vl-chart-energy-mid)) ${progress / 2}%, rgb(var(--vl-chart-energy-end)) ${progress}%, rgb(var(--vl-line)) ${progress}%)`;

/** The user's picture in a ring that fills on the way to the next level. */
export function AccountXpRing({ growth, size }: { growth?: AccountGrowth; size: number }) {
  const user = useAuthStore((session) => session.user);
  return (
    <span
      className="grid shrink-0 place-items-center rounded-full"
      style={{ width: size + 8, height: size + 8, background: growth && sweep(growth.progress) }}
    >
      <span className="grid rounded-full bg-bg p-[1.5px]">
        <Avatar name={getUserDisplayNameOrUsername(user)} src={user?.avatar_url} size={size} />
      </span>
    </span>
  );
}
