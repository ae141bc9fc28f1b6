import { clamp } from '#base/clamp.ts';

/** How many lines are drawn at most, however long the recording is. */
const windowSize = 240;
const pageStep = 120;
/** The same while the user reads back, and more is said. */
const longestReading = 1000;

const latestStart = (count: number, size = windowSize): number => Math.max(0, count - size);

/** The lines to draw: from a given one on, or the newest. `end` is the line after the last. */
export function liveTranscriptWindow(count: number, start?: number, size = windowSize) {
  const length = Math.max(1, Math.floor(size));
  const lines = Math.max(0, Math.floor(count));
  const latest = latestStart(lines, length);
  const first = start === undefined ? latest : clamp(Math.floor(start), 0, latest);
  return { start: first, end: Math.min(lines, first + length) };
}

/** How many lines to draw for a user who reads back from a given one on: what is said meanwhile comes below. */
export const readingWindowSize = (count: number, start: number): number =>
  clamp(count - start, windowSize, longestReading);

/** Where a window begins that has a line in its middle. */
export const centredWindowStart = (count: number, index: number, size = windowSize): number =>
  clamp(Math.floor(index) - Math.floor(size / 2), 0, latestStart(count, size));

export const previousWindowStart = (start: number): number => Math.max(0, start - pageStep);

/** Nothing when that leads back to the newest lines. */
export const nextWindowStart = (count: number, start: number): number | undefined =>
  start + pageStep < latestStart(count) ? start + pageStep : undefined;
