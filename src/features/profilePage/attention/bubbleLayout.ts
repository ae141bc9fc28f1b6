import type { RecentAttentionTopic } from '#features/profile/attention.ts';

export type AttentionTerm = RecentAttentionTopic['terms'][number];

export interface AttentionBubble {
  term: AttentionTerm;
  x: number;
  y: number;
  /** Half the height of the bubble. Half its width is `radius * aspect`. */
  radius: number;
  aspect: number;
  fontSize: number;
}

interface Canvas {
  width: number;
  height: number;
  /** The same seed always gives the same layout. */
  seed: string;
  smallestFont?: number;
}

const stretch = 1.8;
const usualFont = 13.5;
const largestFont = 18;
const gap = 12;
const mostTerms = 15;
const steps = 1200;
const goldenAngle = Math.PI * (3 - Math.sqrt(5));

function hashOf(text: string): number {
  let hash = 0;
  for (const character of text) hash = (Math.imul(hash, 31) + character.codePointAt(0)!) >>> 0;
  return hash;
}

/**
 * Estimates the width of a text, in multiples of the font size. Characters beyond Latin are as wide as they are high.
 */
const widthOf = (text: string) =>
  [...text].reduce((sum, character) => sum + (character.codePointAt(0)! > 255 ? 1 : 0.6), 0) || 1;

/** Returns a bubble that is large enough for its term, but has no position yet. `weight` is between 0 and 1. */
function bubbleFor(term: AttentionTerm, weight: number, smallestFont: number) {
  const fontSize = Math.max(smallestFont, usualFont + (largestFont - usualFont) * weight ** 1.5);
  const aspect = 1.58 + (hashOf(term.term) % 23) / 100;
  const width = widthOf(term.term);
  const lines = Math.ceil(width / 6);
  const lineWidth = Math.min(width, 6) * fontSize;
  const base = Math.max(20, (lineWidth + 40) / (2 * stretch), (lines * fontSize * 1.3 + 24) / 2);
  return { term, fontSize, aspect, radius: (base * stretch) / aspect + gap * weight ** 8 };
}

type Bubble = Omit<AttentionBubble, 'x' | 'y'>;

function* spiral({ width, height, seed }: Canvas) {
  const reach = Math.hypot(width / stretch, height) / 2;
  const start = (hashOf(seed) / 2 ** 32) * 2 * Math.PI;
  for (let step = 1; step <= steps; step += 1) {
    const angle = start + step * goldenAngle;
    const distance = reach * Math.sqrt(step / steps);
    yield {
      x: width / 2 + Math.cos(angle) * distance * stretch,
      y: height / 2 + Math.sin(angle) * distance,
    };
  }
}

const isInside = ({ x, y, radius, aspect }: AttentionBubble, { width, height }: Canvas) =>
  x - radius * aspect >= gap / 2 &&
  x + radius * aspect <= width - gap / 2 &&
  y - radius >= gap / 2 &&
  y + radius <= height - gap / 2;

const isApart = (one: AttentionBubble, other: AttentionBubble) =>
  Math.hypot((other.x - one.x) / Math.max(one.aspect, other.aspect), other.y - one.y) >=
  one.radius + other.radius + gap;

function placeOf(bubble: Bubble, placed: readonly AttentionBubble[], canvas: Canvas) {
  if (placed.length === 0) return { ...bubble, x: canvas.width / 2, y: canvas.height / 2 };
  for (const point of spiral(canvas)) {
    const there = { ...bubble, ...point };
    if (isInside(there, canvas) && placed.every((other) => isApart(there, other))) return there;
  }
  return undefined;
}

/**
 * Places the terms with the highest weight first, beginning in the middle. Terms for which there is no space are left
 * out.
 */
export function layoutAttentionBubbles(
  terms: readonly AttentionTerm[],
  canvas: Canvas,
): AttentionBubble[] {
  const heaviest = terms.toSorted((one, other) => other.weight - one.weight).slice(0, mostTerms);
  const least = heaviest.at(-1)?.weight ?? 0;
  const range = (heaviest[0]?.weight ?? 0) - least;
  const placed: AttentionBubble[] = [];
  for (const term of heaviest) {
    const weight = range && (term.weight - least) / range;
    const bubble = bubbleFor(term, weight, canvas.smallestFont ?? usualFont);
    const there = placeOf(bubble, placed, canvas);
    if (there) placed.push(there);
  }
  return placed;
}

/** Removes the empty space above and below the bubbles. */
export function fitAttentionBubbles(bubbles: readonly AttentionBubble[], height: number) {
  if (bubbles.length === 0) return { bubbles, height };
  const margin = gap / 2 + 6;
  const top = Math.max(0, Math.min(...bubbles.map(({ y, radius }) => y - radius - margin)));
  const bottom = Math.min(height, Math.max(...bubbles.map(({ y, radius }) => y + radius + margin)));
  return {
    bubbles: bubbles.map((bubble) => ({ ...bubble, y: bubble.y - top })),
    height: bottom - top,
  };
}
