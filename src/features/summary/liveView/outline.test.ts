/*
 * Checks the way from Markdown to the shown outline: text is split into blocks, blocks are grouped
 * under headings, and long summaries are cut to their newest part.
 */
import { expect, test } from 'vitest';
import { liveSummaryBlocksFromMarkdown } from '#models/liveSummary/markdownBlocks.ts';
import type { LiveSummaryBlock } from '#models/liveSummary/model.ts';
import { buildLiveSummaryOutline, liveSummaryBlockTitle } from './outline.ts';
import { windowLiveSummaryBlocks, windowLiveSummaryMarkdown } from './window.ts';

const contentOf = (blocks: LiveSummaryBlock[]) =>
  blocks.map(({ block_type, markdown }) => `${block_type}: ${markdown}`);

test('splits Markdown into a title, headings and points', () => {
  // `#g` has no space after its mark, so it is text and stays in the point with the lines before
  // it.
  const text = '# A\n\n  ## B  \n- c \n 2) d\ne\nf\n#g\n# H';
  const blocks = liveSummaryBlocksFromMarkdown(text);
  expect(contentOf(blocks)).toEqual([
    'title: # A',
    'section_heading: ## B',
    'point: c',
    'point: d',
    'point: e\nf\n#g',
    'section_heading: # H',
  ]);
  // Ids count the blocks from 0, so the sixth one is `md-5`.
  expect(blocks.at(-1)?.block_id).toBe('md-5');
});

test('groups blocks under their headings', () => {
  // `a` comes before the title and still belongs to the lead. `C` has no blocks but remains a
  // section.
  const outline = buildLiveSummaryOutline(liveSummaryBlocksFromMarkdown('a\n# T\n## B\nb\n## C'));
  expect(outline).toMatchObject({
    title: { markdown: '# T' },
    lead: [{ markdown: 'a' }],
    sections: [{ id: 'md-2', blocks: [{ markdown: 'b' }] }, { blocks: [] }],
  });
  expect(buildLiveSummaryOutline(liveSummaryBlocksFromMarkdown('a\n\nb'))).toBeUndefined();
});

// Removing the mark from the last text leaves nothing, so the Markdown itself is returned.
test.each([
  ['## **Big** `news` ', 'Big news'],
  ['- item', 'item'],
  ['# ', '# '],
])('returns the title of %j as %j', (markdown, title) => {
  const block = { block_id: 'b', block_type: 'title' as const, markdown, segment_ids: [] };
  expect(liveSummaryBlockTitle(block)).toBe(title);
});

test.each([
  [
    [30, 70],
    [0, 70],
  ],
  [
    [30, 90],
    [0, 30],
  ],
])(
  'keeps the title and the last heading above the newest blocks, with headings at %j',
  (headings, kept) => {
    const blocks = Array.from({ length: 200 }, (_, index) => ({
      block_id: String(index),
      block_type: headings.includes(index) ? ('section_heading' as const) : ('point' as const),
      markdown: '',
      segment_ids: [],
    }));
    const titled = [{ ...blocks[0]!, block_type: 'title' as const }, ...blocks.slice(1)];
    const shown = windowLiveSummaryBlocks(titled).map(({ block_id }) => Number(block_id));
    // The newest 120 blocks are 80 to 199, and the title and one heading make 122. Heading 90 lies
    // within that range, so in the second case 30 is the last heading above it.
    expect([shown.length, ...shown.slice(0, 3)]).toEqual([122, ...kept, 80]);
  },
);

test('shortens a long text at the beginning of a line', () => {
  // The last 8 characters begin within `two`, so the rest of that line is dropped too. The text
  // below has exactly 7 characters and stays whole.
  expect(windowLiveSummaryMarkdown('one\ntwo\nthree', 8)).toBe('...\nthree');
  expect(windowLiveSummaryMarkdown('one\ntwo', 7)).toBe('one\ntwo');
});
