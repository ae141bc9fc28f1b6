import { luminance } from '#ui/palette/color.ts';
import { readColor, type TreeStyle } from './treeStyle.ts';
import { branchTones } from './treeTones.ts';

/** Whether the background behind an element is dark. Uses the nearest colour that isn't transparent. */
function isOnDark(element: Element): boolean {
  for (let at: Element | null = element; at; at = at.parentElement) {
    const color = getComputedStyle(at).backgroundColor;
    const [, , , alpha = 1] = (color.match(/\d+(?:\.\d+)?/g) ?? []).map(Number);
    const rgb = readColor(color);
    if (rgb && alpha > 0.5) return luminance(rgb) < 0.18;
  }
  return false;
}

function setTone(element: HTMLElement, name: string, value: string): void {
  if (element.style.getPropertyValue(name) !== value) element.style.setProperty(name, value);
}

/** Sets the colours of each branch as style variables, for its lines and for other elements in it. */
export function colorBranches(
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
