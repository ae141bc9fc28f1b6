import type { ContentGroup } from '#models/summary/records.ts';

const itemsOfBlock = 10;
/** More items than this are not all drawn at once. */
const mostWholeItems = 200;

/** A piece of a group, small enough to be drawn when it comes near the view. */
export interface OutlineBlock {
  key: string;
  group: ContentGroup;
  groupIndex: number;
  /** The place of its first item within the whole group. */
  offset: number;
  /** It goes on with a group that has begun in an earlier block. */
  continued: boolean;
  /** The group goes on in a later block. */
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

/** The groups whole, or in blocks when they are long. */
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
