import type { SummarySection } from '#models/summary/records.ts';

type FullContent = Extract<SummarySection, { kind: 'full_content' }>;

/** Returns the main section of a summary as plain text. */
export function fullContentExcerpt({ content, groups }: FullContent): string {
  if (content.trim()) return content;
  return groups
    .flatMap(({ title, items }) => [title, ...items.map(({ text }) => text)])
    .map((text) => text.trim())
    .filter(Boolean)
    .join('\n');
}
