import type { Moment } from '#records/moments/moment.ts';

const timeOf = ({ occurred_at, created_at }: Moment): number =>
  Date.parse(occurred_at || created_at || '') || -Infinity;

/** The newest conversation that has been written down and summed up. */
export const latestDoneConversation = (moments: readonly Moment[]): Moment | undefined =>
  moments
    .filter(({ type, status }) => type === 'conversation' && status === 'done')
    .toSorted((one, other) => timeOf(other) - timeOf(one))
    .find((moment) => timeOf(moment) > -Infinity);
