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

/** Texts are wider than they are high. So the bubbles are ellipses, and the spiral is stretched, too. */
const stretch = 1.8;
const usualFont = 13.5;
const largestFont = 18;
/** The least space between two bubbles. Half of it stays free at the edges of the canvas. */
const gap = 12;
const mostTerms = 15;
const smallestRadius = 20;
/** The space around the text of a bubble, for both sides together. */
const padding = { x: 40, y: 24 };
/** A longer text is split into several lines. In multiples of the font size. */
const longestLine = 6;
const lineHeight = 1.3;
/** The number of positions that are tried for each bubble. */
const positionCount = 1200;
/** With this angle between them, the positions on the spiral are spread evenly. */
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

/** Returns the width of a bubble in relation to its height. It differs a little from term to term. */
const aspectOf = (text: string) => 1.58 + (hashOf(text) % 23) / 100;

/** Returns a bubble that is large enough for its term, but has no position yet. `weight` is between 0 and 1. */
function bubbleFor(term: AttentionTerm, weight: number, smallestFont: number) {
  const fontSize = Math.max(smallestFont, usualFont + (largestFont - usualFont) * weight ** 1.5);
  const aspect = aspectOf(term.term);
  const textLength = widthOf(term.term);
  const textWidth = Math.min(textLength, longestLine) * fontSize;
  const textHeight = Math.ceil(textLength / longestLine) * fontSize * lineHeight;
  const radius = Math.max(
    smallestRadius,
    (textWidth + padding.x) / 2 / stretch,
    (textHeight + padding.y) / 2,
  );
  // The power makes only the heaviest terms noticeably larger than their text needs.
  return { term, fontSize, aspect, radius: (radius * stretch) / aspect + gap * weight ** 8 };
}

type Bubble = Omit<AttentionBubble, 'x' | 'y'>;

/** Returns positions on a spiral that begins in the middle of the canvas. */
function* spiral({ width, height, seed }: Canvas) {
  const reach = Math.hypot(width / stretch, height) / 2;
  const start = (hashOf(seed) / 2 ** 32) * 2 * Math.PI;
  for (let step = 1; step <= positionCount; step += 1) {
    const angle = start + step * goldenAngle;
    const distance = reach * Math.sqrt(step / positionCount);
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

/** Returns the bubble at the first free position. Returns undefined if there is no space. */
function place(bubble: Bubble, placed: readonly AttentionBubble[], canvas: Canvas) {
  if (placed.length === 0) return { ...bubble, x: canvas.width / 2, y: canvas.height / 2 };
  for (const position of spiral(canvas)) {
    const positioned = { ...bubble, ...position };
    if (isInside(positioned, canvas) && placed.every((other) => isApart(positioned, other)))
      return positioned;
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
    const positioned = place(bubble, placed, canvas);
    if (positioned) placed.push(positioned);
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
