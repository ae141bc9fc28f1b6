import type { SummarySection } from '#models/summary/records.ts';
import { fullContentExcerpt } from './fullContentExcerpt.ts';

const withoutBlanks = (text: string): string => text.replaceAll(/\s/g, '');

/** Returns the introduction of a summary, or an empty text if the title or the main section contains the same words. */
export function summaryLead(
  summary: string,
  sections: readonly SummarySection[],
  title = '',
): string {
  const text = summary.trim();
  if (sections.length === 0) return text;
  const isRepeated = sections.some(
    (section) =>
      section.kind === 'full_content' &&
      withoutBlanks(fullContentExcerpt(section)).includes(withoutBlanks(text)),
  );
  return isRepeated || text === title.trim() ? '' : text.split(/\n\s*\n/, 1)[0]!.trim();
}
