import type { LiveSummaryBlock } from '#models/liveSummary/model.ts';

/** Returns the newest blocks, together with the title and the last heading above them. */
export function windowLiveSummaryBlocks(
  blocks: readonly LiveSummaryBlock[],
  limit = 120,
): LiveSummaryBlock[] {
  const start = blocks.length - Math.max(1, Math.floor(limit));
  if (start <= 0) return [...blocks];
  const before = blocks.slice(0, start);
  const title = before.find(({ block_type }) => block_type === 'title');
  const heading = before.findLast(({ block_type }) => block_type === 'section_heading');
  return [title, heading, ...blocks.slice(start)].filter((block) => block !== undefined);
}

/** Returns the end of a long text, beginning with a whole line. */
export function windowLiveSummaryMarkdown(markdown: string, limit = 65_536): string {
  const length = Math.max(1, Math.floor(limit));
  if (markdown.length <= length) return markdown;
  const end = markdown.slice(-length);
  return `...\n${end.slice(end.indexOf('\n') + 1)}`;
}
