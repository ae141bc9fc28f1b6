import type { Moment } from '#models/moments/moment.ts';

/**
 * Returns the records of a day that contain the text in their title or summary. Pass an empty string for all days or
 * all texts.
 */
export const filterRecords = (
  records: readonly Moment[],
  { text, day }: { text: string; day: string },
): Moment[] =>
  records.filter(
    ({ created_at = '', title, summary = '' }) =>
      created_at.startsWith(day) &&
      `${title} ${summary}`.toLowerCase().includes(text.trim().toLowerCase()),
  );
