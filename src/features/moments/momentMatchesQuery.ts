import { normalizeSearchText } from '#texts/normalizeSearchText.ts';
import type { Moment } from '#records/moments/moment.ts';

/** Whether the title and the summary have every word of the query. */
export function momentMatchesQuery(
  { title, summary = '' }: Pick<Moment, 'title' | 'summary'>,
  query: string,
): boolean {
  const text = normalizeSearchText(`${title} ${summary}`);
  return normalizeSearchText(query)
    .split(/\s+/)
    .every((word) => text.includes(word));
}
