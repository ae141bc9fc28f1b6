import type { LiveSummaryBlock } from '#models/liveSummary/model.ts';
import { isCompactPoint } from './blockText.ts';

/** Blocks that are shown together: several simple points as a list, or one block of another kind. */
export interface BlockRow {
  key: string;
  compact: boolean;
  blocks: LiveSummaryBlock[];
}

/** Groups blocks into rows. The key of a list stays the same while the list grows, so that React keeps its elements. */
export function blockRows(blocks: readonly LiveSummaryBlock[]): BlockRow[] {
  const rows: BlockRow[] = [];
  let before: string | undefined;
  for (const block of blocks) {
    const last = rows.at(-1);
    if (!isCompactPoint(block)) {
      before = block.block_id;
      rows.push({ key: before, compact: false, blocks: [block] });
    } else if (last?.compact) {
      last.blocks.push(block);
    } else {
      const key = before === undefined ? 'compact:start' : `compact:after:${before}`;
      rows.push({ key, compact: true, blocks: [block] });
    }
  }
  return rows;
}
