import type { Rgb } from '#ui/palette/color.ts';

const grey: Rgb = [110, 110, 110];

/** Reads a colour in one of the formats "#0a7", "10 170 119" and "rgb(10, 170, 119)". */
export function readColor(text: string): Rgb | undefined {
  const hex = /^#([\da-f]{3}|[\da-f]{6})$/i.exec(text.trim())?.[1];
  if (hex) {
    const whole = hex.length === 3 ? hex.replaceAll(/./g, '$&$&') : hex;
    const value = Number.parseInt(whole, 16);
    return [value >> 16, (value >> 8) & 255, value & 255];
  }
  const [red, green, blue] = (text.match(/\d+(?:\.\d+)?/g) ?? []).map(Number);
  return blue === undefined ? undefined : [red!, green!, blue];
}

/** Reads how the lines of a tree should look. Each value can be set as a style variable on the tree's element. */
export function readTreeStyle(flow: Element) {
  const styles = getComputedStyle(flow);
  const number = (name: string, fallback: number): number => {
    const text = styles.getPropertyValue(`--vl-tree-${name}`).trim();
    const value = Number.parseFloat(text);
    return Number.isFinite(value) ? value : fallback;
  };
  return {
    seed: readColor(styles.getPropertyValue('--vl-tree-seed')) ?? grey,
    trunkInset: number('trunk-inset', 19),
    branchInset: number('branch-inset', 16),
    radius: number('radius', 11),
    rowRadius: number('row-radius', 10),
    rowFork: number('row-fork', 21),
    width: number('width', 1),
    trunkAlpha: number('trunk-alpha', 0.42),
    rowAlpha: number('row-alpha', 0.36),
    toneChroma: number('tone-chroma', 0),
    toneInk: number('tone-ink', 0),
    toneInkDark: number('tone-ink-dark', 0),
    toneLift: number('tone-lift', 0),
  };
}

export type TreeStyle = ReturnType<typeof readTreeStyle>;
