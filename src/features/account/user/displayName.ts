import { type DeclaredProfile, emptyProfile, type User } from './user.ts';

export const MAX_DISPLAY_NAME_LENGTH = 8;

export const isDisplayNameTooLong = (name: string): boolean =>
  name.length > MAX_DISPLAY_NAME_LENGTH;

/** Whether the service has generated the name. A generated name is useless for display. */
const isGenerated = (name: string): boolean =>
  /^user_([0-9a-f]{24}|(\d+_)?[0-9a-f]{32})$/.test(name);

type NamedUser = Pick<User, 'username' | 'declared_profile'> | null | undefined;

/** Returns the name that the user has chosen, or an empty string. */
export function getUserDisplayName(user: NamedUser): string {
  const names = [user?.declared_profile?.display_name, user?.username];
  return names.map((name = '') => name.trim()).find((name) => name && !isGenerated(name)) ?? '';
}

export const getUserDisplayNameOrUsername = (user: NamedUser): string =>
  getUserDisplayName(user) || (user?.username.trim() ?? '');

/** Returns the complete profile with another name, because an update always replaces the whole profile. */
export const withDisplayName = (
  user: Pick<User, 'declared_profile'>,
  name: string,
): DeclaredProfile => ({ ...emptyProfile(), ...user.declared_profile, display_name: name.trim() });
