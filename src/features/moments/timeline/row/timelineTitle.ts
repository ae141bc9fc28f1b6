/*
 * Titles a moment for lists, passing `created_at` as its date if `occurred_at` is missing.
 */
import type { Moment } from '#models/moments/moment.ts';
import { momentDisplayTitle } from '#models/moments/momentTitle.ts';

export const timelineTitle = (
  { id, title, occurred_at, created_at }: Moment,
  summaryTitles: Record<number, string>,
): string => momentDisplayTitle(id, title, summaryTitles, occurred_at ?? created_at);
