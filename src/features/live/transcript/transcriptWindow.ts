import { clamp } from '#base/clamp.ts';

/** The largest number of rendered lines. */
const windowSize = 240;
const pageStep = 120;
/** The largest number of rendered lines while the user reads earlier lines. */
const longestReading = 1000;

const latestStart = (count: number, size = windowSize): number => Math.max(0, count - size);

/**
 * Returns the range of lines to render, beginning at `start` or with the newest lines. `end` is the index after the
 * last line.
 */
export function liveTranscriptWindow(count: number, start?: number, size = windowSize) {
  const length = Math.max(1, Math.floor(size));
  const lines = Math.max(0, Math.floor(count));
  const latest = latestStart(lines, length);
  const first = start === undefined ? latest : clamp(Math.floor(start), 0, latest);
  return { start: first, end: Math.min(lines, first + length) };
}

/** Returns how many lines to render while the user reads earlier lines and new lines are added below. */
export const readingWindowSize = (count: number, start: number): number =>
  clamp(count - start, windowSize, longestReading);

/** Returns the start of a range that has the given line in its middle. */
export const centredWindowStart = (count: number, index: number, size = windowSize): number =>
  clamp(Math.floor(index) - Math.floor(size / 2), 0, latestStart(count, size));

export const previousWindowStart = (start: number): number => Math.max(0, start - pageStep);

/** Returns undefined if the next range contains the newest lines. */
export const nextWindowStart = (count: number, start: number): number | undefined =>
  start + pageStep < latestStart(count) ? start + pageStep : undefined;
