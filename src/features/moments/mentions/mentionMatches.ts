import { momentMatchesQuery } from '../momentMatchesQuery.ts';
import type { Moment } from '#models/moments/moment.ts';

const mostShown = 20;

/** Whether a moment says enough to be mentioned. */
export const isMentionableMoment = ({ type, status }: Moment): boolean =>
  type === 'note' || status === 'done';

/** What is at hand comes first, in the newer form that the service has found. */
export function mentionMatches(
  known: readonly Moment[],
  query = '',
  found: readonly Moment[] = [],
): Moment[] {
  const matching = known.filter((moment) => momentMatchesQuery(moment, query));
  const byId = new Map([...matching, ...found].map((moment) => [moment.id, moment]));
  return [...byId.values()].filter(isMentionableMoment).slice(0, mostShown);
}
