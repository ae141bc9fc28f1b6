/** Holds the videos of broadcasts until the service has them. Only who has broadcast with this browser has it. */
export const replayDatabase = 'vorlane-conference-replay-v1';

export async function hasReplays(): Promise<boolean> {
  const databases = await indexedDB.databases();
  return databases.some(({ name }) => name === replayDatabase);
}
