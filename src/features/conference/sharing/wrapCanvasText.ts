/** A letter of a script that puts spaces between its words. */
const spacedLetter = /[\p{Script=Latin}\p{Script=Cyrillic}\p{Script=Greek}\p{N}’'-]/u;

/** Where a line that is full ends, so that it cuts no word in two unless the word fills it alone. */
function endOfLine(line: string, next: string): number {
  const isInWord = spacedLetter.test(next) && spacedLetter.test(line.at(-1) ?? '');
  const space = line.lastIndexOf(' ');
  return isInWord && space > 0 ? space : line.length;
}

/** Text in lines no wider than that. What does not fit on them ends in "…". */
export function wrapCanvasText(
  context: Pick<CanvasRenderingContext2D, 'measureText'>,
  text: string,
  width: number,
  mostLines: number,
): string[] {
  const fits = (line: string) => context.measureText(line).width <= width;
  const lines: string[] = [];
  let line = '';
  for (const character of text.replace(/\s+/g, ' ').trim()) {
    if (line && !fits(line + character)) {
      if (lines.length + 1 === mostLines) {
        const rest = [...line];
        while (rest.length > 0 && !fits(`${rest.join('')}…`)) rest.pop();
        return [...lines, `${rest.join('')}…`];
      }
      const end = endOfLine(line, character);
      lines.push(line.slice(0, end).trimEnd());
      line = line.slice(end).trimStart();
    }
    // A line does not begin with the space between two words.
    if (line || character !== ' ') line += character;
  }
  return line ? [...lines, line] : lines;
}
