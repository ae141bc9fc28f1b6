import { getUserDisplayName } from '#features/account/user/displayName.ts';
import { type DeclaredProfile, emptyProfile, type User } from '#features/account/user/user.ts';

/** What the service knows of the user. What it has not been told yet stays as it was entered. */
export function profileValues(user: User | null, entered = emptyProfile()): DeclaredProfile {
  const known = Object.entries(user?.declared_profile ?? {}).filter(([, { length }]) => length > 0);
  return {
    ...entered,
    ...Object.fromEntries(known),
    display_name: getUserDisplayName(user) || entered.display_name,
  };
}
