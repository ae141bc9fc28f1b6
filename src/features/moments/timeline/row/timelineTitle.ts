import { momentDisplayTitle } from '#records/moments/momentTitle.ts';
import type { Moment } from '#records/moments/moment.ts';

/** What a list calls the moment. */
export const timelineTitle = (
  { id, title, occurred_at, created_at }: Moment,
  summaryTitles: Record<number, string>,
): string => momentDisplayTitle(id, title, summaryTitles, occurred_at ?? created_at);
