import type { Moment } from './moment.ts';

/** Returns a text that changes with each edit of the moment, except edits of its summary and its speakers. */
export const versionOf = ({ transcript_revision, updated_at }: Moment): string =>
  `${transcript_revision} ${updated_at}`;
