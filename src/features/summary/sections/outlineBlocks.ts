import type { ContentGroup } from '#models/summary/records.ts';

const itemsOfBlock = 10;
/** If an outline has more items, only its visible part is rendered. */
const mostWholeItems = 200;

/** A part of a group that is rendered when it comes near the visible area. */
export interface OutlineBlock {
  key: string;
  group: ContentGroup;
  groupIndex: number;
  /** Index of the block's first item within the whole group. */
  offset: number;
  /** Whether the group has begun in an earlier block. */
  continued: boolean;
  /** Whether the group continues in a later block. */
  continues: boolean;
}

const blocksOf = (group: ContentGroup, groupIndex: number): OutlineBlock[] =>
  Array.from({ length: Math.max(1, Math.ceil(group.items.length / itemsOfBlock)) }, (_, block) => {
    const offset = block * itemsOfBlock;
    const end = offset + itemsOfBlock;
    return {
      key: `${groupIndex}:${offset}`,
      group: { ...group, items: group.items.slice(offset, end) },
      groupIndex,
      offset,
      continued: offset > 0,
      continues: end < group.items.length,
    };
  });

export const isLongOutline = (groups: readonly ContentGroup[]): boolean =>
  groups.reduce((count, { items }) => count + items.length, 0) > mostWholeItems;

/** Returns one block for each group. In a long outline, the groups are divided into smaller blocks. */
export const outlineBlocks = (groups: readonly ContentGroup[]): OutlineBlock[] =>
  isLongOutline(groups)
    ? groups.flatMap(blocksOf)
    : groups.map((group, groupIndex) => ({
        key: `${groupIndex}:0`,
        group,
        groupIndex,
        offset: 0,
        continued: false,
        continues: false,
      }));
