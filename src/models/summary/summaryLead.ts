import { fullContentExcerpt } from './fullContentExcerpt.ts';
import type { SummarySection } from '#models/summary/records.ts';

const withoutBlanks = (text: string): string => text.replaceAll(/\s/g, '');

/**
 * What a summary begins with: its first paragraph, unless a section begins with the same words, or somebody has
 * corrected one: nobody can correct the paragraph with it.
 */
export function summaryLead(summary: string, sections: readonly SummarySection[]): string {
  const text = summary.trim();
  if (sections.length === 0) return text;
  if (sections.some(({ origin }) => origin === 'user_edited')) return '';
  const isRepeated = sections.some(
    (section) =>
      section.kind === 'full_content' &&
      withoutBlanks(fullContentExcerpt(section)).startsWith(withoutBlanks(text)),
  );
  return isRepeated ? '' : text.split(/\n\s*\n/, 1)[0]!.trim();
}
