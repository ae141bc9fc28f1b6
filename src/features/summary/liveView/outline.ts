import type { LiveSummaryBlock } from '#models/liveSummary/model.ts';

export interface LiveSummarySection {
  /** Id of the heading's block. */
  id: string;
  heading: LiveSummaryBlock;
  blocks: LiveSummaryBlock[];
}

export interface LiveSummaryOutline {
  title?: LiveSummaryBlock;
  /** The blocks before the first section. */
  lead: LiveSummaryBlock[];
  sections: LiveSummarySection[];
}

/** Groups the blocks of a summary by their headings. Returns undefined if there are no headings. */
export function buildLiveSummaryOutline(
  blocks: readonly LiveSummaryBlock[],
): LiveSummaryOutline | undefined {
  const outline: LiveSummaryOutline = { lead: [], sections: [] };
  for (const block of blocks) {
    const section = outline.sections.at(-1);
    if (block.block_type === 'section_heading')
      outline.sections.push({ id: block.block_id, heading: block, blocks: [] });
    else if (block.block_type === 'title' && !outline.title && !section) outline.title = block;
    else (section?.blocks ?? outline.lead).push(block);
  }
  return outline.sections.length > 0 ? outline : undefined;
}

/** Returns the text of a title or heading without Markdown. */
export const liveSummaryBlockTitle = ({ markdown }: LiveSummaryBlock): string =>
  markdown
    .replace(/^ {0,3}#{1,6}\s+/, '')
    .replace(/^ {0,3}[-*+]\s+/, '')
    .replaceAll(/\*\*(.+?)\*\*/g, '$1')
    .replaceAll(/`([^`]+)`/g, '$1')
    .trim() || markdown;
