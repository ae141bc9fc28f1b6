/*
 * Checks the pure rules behind three kinds of section: how outlines are split, how table columns
 * share the width, and which parts of a flowchart are kept. Nothing is rendered.
 */
import { expect, test } from 'vitest';
import type { ContentGroup, SectionContents } from '#models/summary/records.ts';
import { flowchartView } from './flowchart.ts';
import { outlineBlocks } from './outlineBlocks.ts';
import { columnShares, leastTableWidth } from './tableColumns.ts';

/**
 * The items can be empty objects, since the division only counts and slices them.
 */
const group = (length: number) =>
  ({ title: 'Group', items: Array(length).fill({}) }) as ContentGroup;

test('divides an outline of more than 200 items into blocks of ten', () => {
  // The 201 items make 21 blocks, the last with a single item, and the empty group still gets one
  // block: 22 in all.
  const blocks = outlineBlocks([group(201), group(0)]);
  expect(blocks).toHaveLength(22);
  expect(blocks[0]).toMatchObject({ key: '0:0', continued: false, continues: true });
  expect(blocks[20]).toMatchObject({ key: '0:200', continued: true, continues: false });
  expect(blocks[20]!.group.items).toHaveLength(1);
  expect(outlineBlocks([group(200)])).toHaveLength(1);
});

test('makes columns as wide as their texts need, and never too narrow to read', () => {
  const cells = { long: 'x'.repeat(500) };
  const columns = [
    { id: 'long', title: 'Long' },
    { id: 'short', title: 'Short' },
  ];
  // The long text counts as 120 characters, so its weight is 16 + 120 = 136. The short column gets
  // 16 + 8 = 24. Of 160 together, that is 85% and 15%.
  const shares = columnShares({ columns, rows: [{ id: '1', cells }] });
  expect(shares).toEqual([85, 15]);
  // The narrowest column needs 80 pixels at 10%, so the whole needs 800.
  expect(leastTableWidth([45, 45, 10])).toBe(800);
});

test('leaves out flowchart nodes without a title, and the connections to them', () => {
  const node = (id: string, title: string) => ({ id, title, type: 'step', sources: [] });
  const { nodes, edges } = flowchartView({
    nodes: [node('a', 'Sow'), node('b', ''), node('c', 'Reap')],
    edges: [
      { from: 'a', to: 'b' },
      { from: 'b', to: 'c' },
      { from: 'a', to: 'c', label: 'in autumn' },
    ],
  } as SectionContents['flowchart']);
  expect(nodes.map(({ id }) => id)).toEqual(['a', 'c']);
  // The id ends in 2, the position among all given edges, not among those that are left.
  expect(edges).toMatchObject([{ id: 'a:c:2', target: { title: 'Reap' }, label: 'in autumn' }]);
});
