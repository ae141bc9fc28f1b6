import { elbow, lineDown } from './treeLines.ts';
import { findPart, findParts } from './treeParts.ts';
import { bend, type TreeRuler } from './treeRuler.ts';

/** Returns where the line below a heading goes down: at its anchor, if possible, but not behind `limit`. */
function rowTrunkPlace(
  heading: HTMLElement,
  limit: number,
  { style, boxOf, leastX, anchorX }: TreeRuler,
): number {
  const least = leastX(heading);
  const wanted = Math.max(anchorX(heading) ?? boxOf(heading).left + style.branchInset, least);
  return wanted > limit ? Math.max(limit, least) : wanted;
}

/** Measures the lines from the heading of a branch to its rows. Returns undefined if no row is visible. */
export function measureRows(
  section: HTMLElement,
  heading: HTMLElement,
  color: string,
  ruler: TreeRuler,
) {
  const { style, boxOf, forkOf, snap } = ruler;
  const content = findPart(section, 'content');
  const area = content && boxOf(content);
  if (!content || !area || area.height <= 1) return undefined;
  const rows = findParts(content, 'row')
    .map(boxOf)
    .filter((row) => row.height >= 1 && forkOf(row) <= area.bottom)
    .map((row) => ({ forkY: forkOf(row), left: row.left }));
  const last = rows.at(-1);
  if (!last) return undefined;

  const { bottom: top } = boxOf(heading);
  const lefts = rows.map(({ left }) => left);
  const trunk = rowTrunkPlace(heading, Math.min(...lefts) - style.rowRadius, ruler);
  const x = snap(trunk);
  const radiusOf = (left: number) => bend(style.rowRadius, trunk, left);
  const clipX = Math.min(trunk, area.left) - style.width - 1;
  return {
    reach: Math.max(...lefts),
    lines: [
      ...lineDown(x, [top, last.forkY - radiusOf(last.left)], color, true),
      ...rows.flatMap(({ forkY, left }) =>
        elbow(x, { forkY, radius: radiusOf(left), to: left }, color),
      ),
    ],
    clip: { x: clipX, y: top, width: area.right - clipX, height: area.bottom - top },
  };
}
