import { hasDatabase } from '#base/hasDatabase.ts';

/** Holds the videos of broadcasts until the service has them. Only who has broadcast with this browser has it. */
export const replayDatabase = 'vorlane-conference-replay-v1';

export const hasReplays = (): Promise<boolean> => hasDatabase(replayDatabase);
