import { momentMatchesQuery } from '../momentMatchesQuery.ts';
import type { Moment } from '#models/moments/moment.ts';

const mostKnown = 20;

/** Whether a moment says enough to be mentioned. */
export const isMentionableMoment = ({ type, status }: Moment): boolean =>
  type === 'note' || status === 'done';

/** What is at hand comes first, above all what is called so, in the newer form that the service has found. */
export function mentionMatches(
  known: readonly Moment[],
  query = '',
  found: readonly Moment[] = [],
): Moment[] {
  const matching = known.filter(
    (moment) => isMentionableMoment(moment) && momentMatchesQuery(moment, query),
  );
  const called = matching.filter(({ title }) => momentMatchesQuery({ title }, query));
  const nearest = [...new Set([...called, ...matching])].slice(0, mostKnown);
  const byId = new Map([...nearest, ...found].map((moment) => [moment.id, moment]));
  return [...byId.values()].filter(isMentionableMoment);
}
