import type { SummarySection } from '#models/summary/records.ts';

/** In pixels: a narrower column cannot be read with ease. */
const narrowestColumn = 380;
const leadingWeight = 420;
/** The body of a long text is mostly folded. */
const mostForFullContent = 320;

/** How many columns a width has room for. */
export const columnsWithin = (width: number): number =>
  Math.max(1, Math.floor(width / narrowestColumn));

/** About how much room a section takes. */
function weightOf(section: SummarySection): number {
  const length = JSON.stringify(section).length;
  return section.kind === 'full_content' ? Math.min(length, mostForFullContent) : length;
}

export interface PlacedSection {
  section: SummarySection;
  /** Its place in the whole list. */
  index: number;
}

/** Spreads sections over columns of about equal height. The first column may begin with a block of its own. */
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
  return columns.filter((column, place) => column.length > 0 || (place === 0 && hasLeadingBlock));
}
