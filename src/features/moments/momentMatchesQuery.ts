import { hasEveryWord } from '#i18n/hasEveryWord.ts';
import type { Moment } from '#models/moments/moment.ts';

/** Whether the title and summary together contain every word of the query. */
export const momentMatchesQuery = (
  { title, summary }: Pick<Moment, 'title' | 'summary'>,
  query: string,
): boolean => hasEveryWord([title, summary], query);
