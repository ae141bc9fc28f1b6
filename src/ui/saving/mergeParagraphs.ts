/**
 * Splits a text before each paragraph and each item of a bulleted list. An item includes the items below it. Numbered
 * lists stay whole, because two new items would have the same number. Each part begins with the line breaks above it. An
 * empty item at the end is left out, because the user is about to fill it.
 */
const partsOf = (text: string): string[] =>
  `\n\n${text.trimEnd().replace(/\n+ *[-*+]$/, '')}`.split(/(?<!\n)(?=\n\n|\n[-*+] )/);

/** Returns the change of a text: all parts between the first and the last one that differ. */
function changeOf(before: string[], after: string[]) {
  const mostSame = Math.min(before.length, after.length);
  let start = 0;
  while (start < mostSame && before[start] === after[start]) start += 1;
  let below = 0;
  while (below < mostSame - start && before.at(-1 - below) === after.at(-1 - below)) below += 1;
  return { start, end: before.length - below, now: after.slice(start, after.length - below) };
}

/**
 * Puts the user's change to a text into the version of another person (`theirs`). Returns undefined if both have changed
 * the same paragraph or list item.
 */
export function mergeParagraphs(before: string, mine: string, theirs: string): string | undefined {
  const [opened, stored] = [partsOf(before), partsOf(theirs)];
  const { start, end, now } = changeOf(opened, partsOf(mine));
  const others = changeOf(opened, stored);
  // If the other person has added a paragraph at the same place, a new item belongs above it, to its list.
  const isItem = /^\n[-*+]/.test(now[0] ?? '');
  const isBelow = start >= others.end && !(isItem && end <= others.start);
  if (!isBelow && end > others.start) return undefined;
  const moved = isBelow ? stored.length - opened.length : 0;
  return stored
    .toSpliced(start + moved, end - start, ...now)
    .join('')
    .replace(/^\n+/, '');
}
