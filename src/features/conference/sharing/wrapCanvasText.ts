import { wrapLines } from '#base/wrapLines.ts';

/**
 * Wraps a text into lines that are no wider than `width`. If the text needs more lines than allowed, the last line ends
 * in "…".
 */
export const wrapCanvasText = (
  context: Pick<CanvasRenderingContext2D, 'measureText'>,
  text: string,
  width: number,
  mostLines: number,
): string[] =>
  wrapLines(
    text.replace(/\s+/g, ' ').trim(),
    (line) => context.measureText(line).width <= width,
    mostLines,
  ).filter(Boolean);
