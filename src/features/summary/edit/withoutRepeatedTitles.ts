import type { SummarySection } from '#models/summary/records.ts';

interface Entry {
  title?: string;
  content?: string;
  annotatedContent?: unknown;
}

/**
 * Returns a section without the contents that only repeat the title of their task or decision. When such an entry is
 * corrected on the page, the same text is stored as its title and as its content.
 */
export function withoutRepeatedTitles(
  template: SummarySection['template_json'],
): SummarySection['template_json'] {
  const changed = structuredClone(template);
  const { todoTemplate, decisionsTemplate } = changed as {
    todoTemplate?: { tasks?: Entry[] };
    decisionsTemplate?: { decisions?: Entry[] };
  };
  for (const entry of todoTemplate?.tasks ?? decisionsTemplate?.decisions ?? []) {
    if (entry.content !== entry.title) continue;
    delete entry.content;
    delete entry.annotatedContent;
  }
  return changed;
}
