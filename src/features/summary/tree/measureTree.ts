import { elbow, lineDown, type TreeDrawing, type TreeLine } from './treeLines.ts';
import { readColor, readTreeStyle, type TreeStyle } from './treeStyle.ts';
import { branchTones, isOnDark } from './treeTones.ts';

/** Values of the `data-vl-tree` attribute. They say which part of a tree an element is. */
type TreePart = 'root' | 'branches' | 'section' | 'heading' | 'content' | 'row' | 'anchor';

const marked = (part: TreePart): string => `[data-vl-tree="${part}"]`;

const findPart = (within: Element | undefined, part: TreePart): HTMLElement | undefined =>
  within?.querySelector<HTMLElement>(marked(part)) ?? undefined;

const findParts = (within: Element, part: TreePart): HTMLElement[] => [
  ...within.querySelectorAll<HTMLElement>(marked(part)),
];

/** Returns the branches of a tree. A branch may contain another tree, whose branches are not included. */
const sectionsOf = (branches: Element): HTMLElement[] =>
  [...branches.children].filter(
    (child): child is HTMLElement =>
      child instanceof HTMLElement && child.matches(marked('section')),
  );

type Box = Pick<DOMRect, 'left' | 'top' | 'right' | 'bottom' | 'width' | 'height'>;

/** Returns the radius for a bend between two positions. It is smaller if there isn't enough room. */
const bend = (radius: number, from: number, to: number): number =>
  to > from ? Math.min(radius, to - from) : 0;

function cornerOf(element: Element, width: number): number {
  const text = getComputedStyle(element).borderBottomLeftRadius;
  const value = Number.parseFloat(text) || 0;
  return Math.max(0, text.includes('%') ? (value / 100) * width : value);
}

function setTone(element: HTMLElement, name: string, value: string): void {
  if (element.style.getPropertyValue(name) !== value) element.style.setProperty(name, value);
}

/** Sets the colours of each branch as style variables, for its lines and for other elements in it. */
function colorBranches(
  flow: HTMLElement,
  sections: HTMLElement[],
  root: HTMLElement | undefined,
  style: TreeStyle,
): void {
  const { vlTreeKey, vlTreeTone } = flow.dataset;
  const key = vlTreeKey || root?.textContent?.trim() || '';
  const ink = isOnDark(flow) ? style.toneInkDark : style.toneInk;
  const tones =
    vlTreeTone === 'fixed'
      ? sections.map(() => ({ accent: style.seed, ink: style.seed }))
      : branchTones(key, sections.length, style, ink);
  [...sections, ...(root ? [root] : [])].forEach((element, index) => {
    const tone = tones[index] ?? tones[0]!;
    setTone(element, '--vl-tree-accent', tone.accent.join(' '));
    setTone(element, '--vl-tree-accent-ink', tone.ink.join(' '));
  });
}

/** Measures the lines of a tree. Returns undefined if the tree has no branches or no size. */
export function measureTree(flow: HTMLElement): TreeDrawing | undefined {
  const branches = findPart(flow, 'branches');
  const frame = flow.getBoundingClientRect();
  const sections = branches ? sectionsOf(branches) : [];
  if (!branches || sections.length === 0 || frame.width < 1 || frame.height < 1) return undefined;

  const style = readTreeStyle(flow);
  const root = findPart(flow, 'root');
  colorBranches(flow, sections, root, style);

  const boxOf = (element: Element): Box => {
    const { left, top, width, height } = element.getBoundingClientRect();
    const [x, y] = [left - frame.left, top - frame.top];
    return { left: x, top: y, right: x + width, bottom: y + height, width, height };
  };
  const centreOf = (anchor?: Element): number | undefined => {
    const box = anchor && boxOf(anchor);
    return box && box.width >= 0.5 ? box.left + box.width / 2 : undefined;
  };
  // A line whose width is an odd number is sharp only if its centre is in the middle of a pixel.
  const snap = (x: number) => Math.round(x) + (style.width % 2 === 1 ? 0.5 : 0);
  const forkOf = ({ top, height }: Box) => top + Math.min(style.rowFork, height / 2);

  function trunkPlace(): number {
    const inset = boxOf(branches!).left + style.trunkInset;
    if (!root) return inset;
    const { left, width } = boxOf(root);
    const start = left + cornerOf(root, width) + style.width;
    return Math.max(centreOf(findPart(root, 'anchor')) ?? inset, start);
  }

  function rowsOf(section: HTMLElement, heading: HTMLElement, color: string) {
    const content = findPart(section, 'content');
    const area = content && boxOf(content);
    if (!content || !area || area.height <= 1) return undefined;
    const rows = findParts(content, 'row')
      .map(boxOf)
      .filter((row) => row.height >= 1 && forkOf(row) <= area.bottom)
      .map((row) => ({ forkY: forkOf(row), left: row.left }));
    const last = rows.at(-1);
    if (!last) return undefined;

    const top = boxOf(heading);
    const corner = cornerOf(heading, top.width) + style.width;
    const least = top.left + corner;
    const centre = centreOf(findPart(heading, 'anchor'));
    const wantedX =
      centre === undefined
        ? top.left + Math.max(style.branchInset, corner)
        : Math.max(centre, least);
    const limit = Math.min(...rows.map(({ left }) => left)) - style.rowRadius;
    const trunk = wantedX > limit ? Math.max(limit, least) : wantedX;
    const x = snap(trunk);
    const radiusOf = (left: number) => bend(style.rowRadius, trunk, left);
    const clipX = Math.min(trunk, area.left) - style.width - 1;
    return {
      reach: Math.max(...rows.map(({ left }) => left)),
      lines: [
        ...lineDown(x, [top.bottom, last.forkY - radiusOf(last.left)], color, true),
        ...rows.flatMap(({ forkY, left }) =>
          elbow(x, { forkY, radius: radiusOf(left), to: left }, color),
        ),
      ],
      clip: {
        x: clipX,
        y: top.bottom,
        width: area.right - clipX,
        height: area.bottom - top.bottom,
      },
    };
  }

  const trunkX = trunkPlace();
  const isContinued = flow.dataset.vlTreeContinued !== undefined;
  const beginsAtTitle = root !== undefined && !isContinued;
  const painted = sections.flatMap((section, index) => {
    const heading = findPart(section, 'heading');
    if (!heading) return [];
    const box = boxOf(heading);
    const accent = getComputedStyle(section).getPropertyValue('--vl-tree-accent');
    const color = (readColor(accent) ?? style.seed).join();
    // Without a title, no line leads down to the first branch, so a bend would begin at nothing.
    const hasLineAbove = index > 0 || beginsAtTitle || isContinued;
    const radius = hasLineAbove ? bend(style.radius, trunkX, box.left) : 0;
    const rows = rowsOf(section, heading, color);
    return [{ color, forkY: forkOf(box), radius, to: box.left, rows }];
  });
  const [first, last] = [painted[0], painted.at(-1)];
  if (!first || !last) return undefined;

  const continues = flow.dataset.vlTreeContinues !== undefined;
  const top = isContinued ? 0 : root ? boxOf(root).bottom : first.forkY;
  const end = continues ? frame.height : last.forkY - last.radius;
  const x = snap(trunkX);
  const trunk: TreeLine[] = painted.flatMap((section, index) => {
    const from = index === 0 ? top : section.forkY;
    const to = Math.min(painted[index + 1]?.forkY ?? end, end);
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
      style.width + Math.max(...painted.flatMap(({ to, rows }) => [to, rows?.reach ?? 0])),
    ),
    layers: [
      { alpha: style.trunkAlpha, groups: [{ lines: trunk }] },
      { alpha: style.rowAlpha, groups: painted.flatMap(({ rows }) => (rows ? [rows] : [])) },
    ],
  };
}
