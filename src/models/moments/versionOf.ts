import type { Moment } from './moment.ts';

/**
 * Returns a text that changes with each edit of the moment, except edits of its summary and its speakers. An edit of
 * the transcript changes only `transcript_revision`, and any other edit only `updated_at`.
 */
export const versionOf = ({ transcript_revision, updated_at }: Moment): string =>
  `${transcript_revision} ${updated_at}`;
