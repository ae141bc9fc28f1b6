import { getUserDisplayName } from '#features/account/user/displayName.ts';
import { type DeclaredProfile, emptyProfile, type User } from '#features/account/user/user.ts';

/** Returns the user's answers. Empty answers are filled from the user's profile. */
export function profileValues(user: User | null, entered?: DeclaredProfile): DeclaredProfile {
  const typed = Object.entries(entered ?? {}).filter(([, { length }]) => length > 0);
  return {
    ...emptyProfile(),
    ...user?.declared_profile,
    display_name: getUserDisplayName(user),
    ...Object.fromEntries(typed),
  };
}
