import { wrapLines } from '#base/wrapLines.ts';

/** Text in lines no wider than that. What does not fit on them ends in "…". */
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
