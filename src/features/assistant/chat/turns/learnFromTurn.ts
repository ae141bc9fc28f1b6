/** Imports the profile store at its first use, to keep the first download small. */
const readProfile = async () =>
  (await import('#features/profile/profileStore.ts')).useProfileStore.getState();

/**
 * Must be called when a turn begins. Returns a function that is called after the answer. It waits until the service has
 * updated the profile, because the service may have learned something about the user.
 */
export function learnFromTurn(): () => Promise<void> {
  const before = readProfile();
  return async () => {
    const { profile: profileBefore } = await before;
    const { profile, awaitNewProfile } = await readProfile();
    await awaitNewProfile((profileBefore ?? profile)?.profile_etag);
  };
}
