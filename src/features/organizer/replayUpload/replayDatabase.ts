import { hasDatabase } from '#base/hasDatabase.ts';

/**
 * Stores the videos of broadcasts until they are uploaded. The database exists only in browsers that have sent a
 * broadcast.
 */
export const replayDatabase = 'vorlane-conference-replay-v1';

export const hasReplays = (): Promise<boolean> => hasDatabase(replayDatabase);
