import type { Moment } from './moment.ts';

/** The first counts the changes of its words, the other dates all others but those of its summary and its speakers. */
export const versionOf = ({ transcript_revision, updated_at }: Moment): string =>
  `${transcript_revision} ${updated_at}`;
