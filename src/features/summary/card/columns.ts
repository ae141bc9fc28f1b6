import type { SummarySection } from '#models/summary/records.ts';

/** In pixels. Text in a narrower column is hard to read. */
const narrowestColumn = 380;
const leadingWeight = 420;
/** Limits the weight of a long main text, because most of it is folded. */
const mostForFullContent = 320;

/** Returns how many columns fit into a width in pixels. */
export const columnsWithin = (width: number): number =>
  Math.max(1, Math.floor(width / narrowestColumn));

/** Estimates the height of a section by the length of its data. */
function weightOf(section: SummarySection): number {
  const length = JSON.stringify(section).length;
  return section.kind === 'full_content' ? Math.min(length, mostForFullContent) : length;
}

export interface PlacedSection {
  section: SummarySection;
  /** Position in the whole summary. */
  index: number;
}

/** Distributes sections over columns of similar height. The first column may begin with another block. */
export function balanceColumns(
  sections: readonly SummarySection[],
  columnCount: number,
  hasLeadingBlock: boolean,
): PlacedSection[][] {
  const placed = sections.map((section, index) => ({ section, index }));
  const blocks = sections.length + (hasLeadingBlock ? 1 : 0);
  const count = Math.max(1, Math.min(columnCount, blocks));
  if (count === 1) return [placed];
  const columns = Array.from({ length: count }, (): PlacedSection[] => []);
  const weights = columns.map(() => 0);
  if (hasLeadingBlock) weights[0] = leadingWeight;
  for (const each of placed) {
    const lightest = weights.indexOf(Math.min(...weights));
    columns[lightest]!.push(each);
    weights[lightest]! += weightOf(each.section);
  }
  return columns.filter((column, index) => column.length > 0 || (index === 0 && hasLeadingBlock));
}
