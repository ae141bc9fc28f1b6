const isListItem = (line: string): boolean => /^\s{0,3}([-*+]|\d+[.)])\s/.test(line);
const definition = /^ {0,3}\[[^\]\n]+\]:\s/m;

/**
 * Splits a text into paragraphs, so that only the last part of a growing answer is rendered again. Lists, code blocks
 * and texts with link definitions stay whole.
 */
export function answerParts(text: string): string[] {
  if (definition.test(text)) return [text];
  const parts: string[] = [];
  let part: string[] = [];
  let fence: string | undefined;
  let afterBlank = false;

  for (const line of text.split('\n')) {
    const continuesPart = /^\s/.test(line) || (isListItem(line) && part.some(isListItem));
    if (afterBlank && !fence && line && !continuesPart) {
      parts.push(part.join('\n'));
      part = [];
    }
    part.push(line);
    const mark = /^\s*(`{3,}|~{3,})/.exec(line)?.[1];
    if (mark && (!fence || mark.startsWith(fence))) fence = fence ? undefined : mark;
    afterBlank = line.trim() === '';
  }
  return [...parts, part.join('\n')];
}
