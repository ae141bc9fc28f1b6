import type { Moment } from '#models/moments/moment.ts';
import { momentMatchesQuery } from '../momentMatchesQuery.ts';

const mostKnown = 20;

/** Whether the moment has enough content to be mentioned. */
export const isMentionableMoment = ({ type, status }: Moment): boolean =>
  type === 'note' || status === 'done';

/**
 * Returns the moments to offer for a mention. Moments that the client already knows come first, above all those with a
 * matching title.
 */
export function mentionMatches(
  shown: readonly Moment[],
  query = '',
  found: readonly Moment[] = [],
): Moment[] {
  const matching = shown.filter(
    (moment) => isMentionableMoment(moment) && momentMatchesQuery(moment, query),
  );
  const called = matching.filter(({ title }) => momentMatchesQuery({ title }, query));
  const nearest = [...new Set([...called, ...matching])].slice(0, mostKnown);
  const byId = new Map([...nearest, ...found].map((moment) => [moment.id, moment]));
  return [...byId.values()].filter(isMentionableMoment);
}
