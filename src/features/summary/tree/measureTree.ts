import { colorBranches } from './colorBranches.ts';
import { measureRows } from './measureRows.ts';
import { elbow, lineDown, type TreeDrawing, type TreeLine } from './treeLines.ts';
import { findPart, sectionsOf } from './treeParts.ts';
import { bend, createTreeRuler, type TreeRuler } from './treeRuler.ts';
import { readColor, readTreeStyle } from './treeStyle.ts';

/** Returns where the trunk goes down: at the anchor of the title, or else at the left of the branches. */
function trunkPlace(
  root: HTMLElement | undefined,
  branches: HTMLElement,
  { style, boxOf, leastX, anchorX }: TreeRuler,
): number {
  const inset = boxOf(branches).left + style.trunkInset;
  return root ? Math.max(anchorX(root) ?? inset, leastX(root)) : inset;
}

/**
 * Colours the branches of a tree, and measures its lines, which have the same colours. Returns undefined if the tree has
 * no branches or no size.
 */
export function measureTree(flow: HTMLElement): TreeDrawing | undefined {
  const branches = findPart(flow, 'branches');
  const frame = flow.getBoundingClientRect();
  const sections = branches ? sectionsOf(branches) : [];
  if (!branches || sections.length === 0 || frame.width < 1 || frame.height < 1) return undefined;

  const style = readTreeStyle(flow);
  const root = findPart(flow, 'root');
  colorBranches(flow, sections, root, style);

  const ruler = createTreeRuler(frame, style);
  const { boxOf, forkOf, snap } = ruler;
  const trunkX = trunkPlace(root, branches, ruler);
  // A long tree can be split into several, whose trunks together look like one.
  const isContinued = flow.dataset.vlTreeContinued !== undefined;
  const continues = flow.dataset.vlTreeContinues !== undefined;
  const beginsAtTitle = root !== undefined && !isContinued;
  const measured = sections.flatMap((section, index) => {
    const heading = findPart(section, 'heading');
    if (!heading) return [];
    const box = boxOf(heading);
    const accent = getComputedStyle(section).getPropertyValue('--vl-tree-accent');
    const color = (readColor(accent) ?? style.seed).join();
    // Without a title, no line leads down to the first branch, so a bend would begin at nothing.
    const hasLineAbove = index > 0 || beginsAtTitle || isContinued;
    const radius = hasLineAbove ? bend(style.radius, trunkX, box.left) : 0;
    const rows = measureRows(section, heading, color, ruler);
    return [{ color, forkY: forkOf(box), radius, to: box.left, rows }];
  });
  const [first, last] = [measured[0], measured.at(-1)];
  if (!first || !last) return undefined;

  const top = isContinued ? 0 : root ? boxOf(root).bottom : first.forkY;
  const end = continues ? frame.height : last.forkY - last.radius;
  const x = snap(trunkX);
  // Without a title, the line to an only branch would begin at nothing.
  const hasTrunk = measured.length > 1 || root !== undefined || isContinued || continues;
  const trunk: TreeLine[] = (hasTrunk ? measured : []).flatMap((section, index) => {
    const from = index === 0 ? top : section.forkY;
    const to = Math.min(measured[index + 1]?.forkY ?? end, end);
    return [
      ...lineDown(x, [from, to], section.color, index === 0 && beginsAtTitle),
      ...elbow(x, section, section.color),
    ];
  });
  return {
    width: frame.width,
    height: frame.height,
    lineWidth: style.width,
    reach: Math.ceil(
      style.width + Math.max(...measured.flatMap(({ to, rows }) => [to, rows?.reach ?? 0])),
    ),
    layers: [
      { alpha: style.trunkAlpha, groups: [{ lines: trunk }] },
      { alpha: style.rowAlpha, groups: measured.flatMap(({ rows }) => (rows ? [rows] : [])) },
    ],
  };
}
