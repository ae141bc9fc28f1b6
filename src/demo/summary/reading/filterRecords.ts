import type { Moment } from '#models/moments/moment.ts';

/**
 * Returns the records of a day, such as "2026-09-21", that contain the text in their title or summary. An empty value
 * matches all records.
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
