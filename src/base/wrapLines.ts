import { graphemesOf } from './graphemes.ts';
import { linePieces } from './unspaced.ts';

/** Wraps a text into lines for which `fits` returns true. A text that needs more than `mostLines` ends in "…". */
export function wrapLines(
  text: string,
  fits: (line: string) => boolean,
  mostLines = Infinity,
): string[] {
  const wrapped = [''];
  for (const piece of linePieces(text))
    for (const part of fits(piece.trimEnd()) ? [piece] : graphemesOf(piece)) {
      const line = wrapped.at(-1)!;
      if (line && !fits((line + part).trimEnd())) wrapped.push(part);
      else wrapped[wrapped.length - 1] = line + part;
    }
  const lines = wrapped.map((line) => line.trimEnd());
  if (lines.length <= mostLines) return lines;
  const last = graphemesOf(lines[mostLines - 1]!);
  while (last.length > 0 && !fits(`${last.join('')}…`)) last.pop();
  return [...lines.slice(0, mostLines - 1), `${last.join('').trimEnd()}…`];
}
