/** Splits a text before each paragraph. A paragraph keeps the empty lines below it, so that joining changes nothing. */
const paragraphsOf = (text: string): string[] => `${text.trimEnd()}\n\n`.split(/(?<=\n\n)(?!\n)/);

/** Returns the part of a text that has changed: all paragraphs between the first and the last one that differ. */
function changeOf(before: string[], after: string[]) {
  const isSame = (one = '', other = '') => one.trimEnd() === other.trimEnd();
  const mostSame = Math.min(before.length, after.length);
  let start = 0;
  while (start < mostSame && isSame(before[start], after[start])) start += 1;
  let below = 0;
  while (below < mostSame - start && isSame(before.at(-1 - below), after.at(-1 - below)))
    below += 1;
  return { start, end: before.length - below, now: after.slice(start, after.length - below) };
}

/**
 * Puts the user's change to a text into the version of another person (`theirs`). Returns undefined if both have changed
 * the same paragraph.
 */
export function mergeParagraphs(before: string, mine: string, theirs: string): string | undefined {
  const [opened, stored] = [paragraphsOf(before), paragraphsOf(theirs)];
  const { start, end, now } = changeOf(opened, paragraphsOf(mine));
  const others = changeOf(opened, stored);
  const isBelow = start >= others.end;
  if (!isBelow && end > others.start) return undefined;
  const moved = isBelow ? stored.length - opened.length : 0;
  return stored
    .toSpliced(start + moved, end - start, ...now)
    .join('')
    .trimEnd();
}
