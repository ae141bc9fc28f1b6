/** The one place in which a text differs from another, line by line. */
function changedPlace(before: string[], after: string[]) {
  const shorter = Math.min(before.length, after.length);
  let start = 0;
  while (start < shorter && before[start] === after[start]) start += 1;
  let kept = 0;
  while (kept < shorter - start && before.at(-1 - kept) === after.at(-1 - kept)) kept += 1;
  return { start, end: before.length - kept, lines: after.slice(start, after.length - kept) };
}

/** What two people have made of the same text, in one; nothing where both have changed the same lines. */
export function mergeTexts(opened: string, mine: string, others: string): string | undefined {
  const lines = opened.split('\n');
  const places = [mine, others].map((text) => changedPlace(lines, text.split('\n')));
  const [first, second] = places.toSorted(
    (one, other) => one.start - other.start || one.end - other.end,
  );
  if (first!.end > second!.start) return undefined;
  return [
    ...lines.slice(0, first!.start),
    ...first!.lines,
    ...lines.slice(first!.end, second!.start),
    ...second!.lines,
    ...lines.slice(second!.end),
  ].join('\n');
}

const isSame = (one: unknown, other: unknown) =>
  one === other || JSON.stringify(one) === JSON.stringify(other);

/** The words in a value of a form, whatever it is made of. */
function wordsIn(value: unknown): string[] {
  if (typeof value === 'string') return value.trim() ? [value] : [];
  return value && typeof value === 'object' ? Object.values(value).flatMap(wordsIn) : [];
}

/**
 * Puts what the user has changed in a form on top of what others have saved meanwhile. Where both have changed the same,
 * the user's stays, and what it covers is told.
 */
export function mergeForms<Form extends object>(
  opened: Form,
  mine: Form,
  others: Form,
): { form: Form; covered: string } {
  const covered: string[] = [];
  const merged = { ...others };
  for (const name of Object.keys({ ...opened, ...mine }) as (keyof Form)[]) {
    if (isSame(mine[name], opened[name]) || isSame(mine[name], others[name])) continue;
    merged[name] = mine[name];
    if (isSame(others[name], opened[name])) continue;
    const [before, own, foreign] = [opened[name], mine[name], others[name]];
    const areTexts = [before, own, foreign].every((value) => typeof value === 'string');
    const joined = areTexts
      ? mergeTexts(before as string, own as string, foreign as string)
      : undefined;
    if (joined === undefined) covered.push(...wordsIn(foreign));
    else merged[name] = joined as Form[keyof Form];
  }
  return { form: merged, covered: covered.join('\n') };
}
