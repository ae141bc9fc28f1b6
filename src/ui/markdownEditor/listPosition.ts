import type { Node, ResolvedPos } from '@tiptap/pm/model';

/** Returns the list around a position, if the position is in the first line of a list item. */
export const listAt = (position: ResolvedPos): Node | undefined =>
  position.depth > 2 && position.index(-1) === 0 ? position.node(-2) : undefined;

/** Returns the number of a list item, if the position is in its first line. */
export function numberAt(position: ResolvedPos): number | undefined {
  const list = listAt(position);
  return list?.type.name === 'orderedList' ? list.attrs.start + position.index(-2) : undefined;
}
