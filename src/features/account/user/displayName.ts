import { type DeclaredProfile, emptyProfile, type User } from './user.ts';

export const MAX_DISPLAY_NAME_LENGTH = 8;

export const isDisplayNameTooLong = (name: string): boolean =>
  name.length > MAX_DISPLAY_NAME_LENGTH;

/** A name that the service made up says nothing about its user. */
const isGenerated = (name: string): boolean =>
  /^user_([0-9a-f]{24}|(\d+_)?[0-9a-f]{32})$/.test(name);

type NamedUser = Pick<User, 'username' | 'declared_profile'> | null | undefined;

/** The name that the user chose, or the empty text. */
export function getUserDisplayName(user: NamedUser): string {
  const names = [user?.declared_profile?.display_name, user?.username];
  return names.map((name = '') => name.trim()).find((name) => name && !isGenerated(name)) ?? '';
}

export const getUserDisplayNameOrUsername = (user: NamedUser): string =>
  getUserDisplayName(user) || (user?.username.trim() ?? '');

/** The whole declared profile with another name, as an update of the account needs it. */
export const withDisplayName = (
  user: Pick<User, 'declared_profile'>,
  name: string,
): DeclaredProfile => ({ ...emptyProfile(), ...user.declared_profile, display_name: name.trim() });
