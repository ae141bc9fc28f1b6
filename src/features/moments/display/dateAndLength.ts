import { formatDateTime } from '#i18n/dates.ts';
import { formatClock } from '#i18n/formatClock.ts';
import type { Moment } from '#models/moments/moment.ts';

/** Returns the date and length of a moment, which tell it from other moments with the same title. */
export const dateAndLength = ({ occurred_at, duration_sec }: Moment): string =>
  [formatDateTime(occurred_at), duration_sec && formatClock(duration_sec)]
    .filter(Boolean)
    .join(' · ');
