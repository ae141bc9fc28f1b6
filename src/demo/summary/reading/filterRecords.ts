import type { Moment } from '#models/moments/moment.ts';

/** Those of that day, as "2026-09-21", whose title or summary holds the text; both may be empty. */
export const filterRecords = (
  records: readonly Moment[],
  { text, day }: { text: string; day: string },
): Moment[] =>
  records.filter(
    ({ created_at = '', title, summary = '' }) =>
      created_at.startsWith(day) &&
      `${title} ${summary}`.toLowerCase().includes(text.trim().toLowerCase()),
  );
