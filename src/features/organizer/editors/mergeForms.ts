import { isSameValue } from '#ui/saving/formChanges.ts';

/** The one place in which a text differs from another, line by line. */
function changedPlace(before: string[], after: string[]) {
  const shorter = Math.min(before.length, after.length);
  let start = 0;
  while (start < shorter && before[start] === after[start]) start += 1;
  let kept = 0;
  while (kept < shorter - start && before.at(-1 - kept) === after.at(-1 - kept)) kept += 1;
  return { start, end: before.length - kept, lines: after.slice(start, after.length - kept) };
}

/** What two people have made of the same lines; nothing where both have changed the same ones. */
function mergeLines(opened: string[], mine: string[], others: string[]): string[] | undefined {
  const [first, second] = [changedPlace(opened, mine), changedPlace(opened, others)].toSorted(
    (one, other) => one.start - other.start || one.end - other.end,
  );
  if (first!.end > second!.start) return undefined;
  return [
    ...opened.slice(0, first!.start),
    ...first!.lines,
    ...opened.slice(first!.end, second!.start),
    ...second!.lines,
    ...opened.slice(second!.end),
  ];
}

export type MergeTexts = (opened: string, mine: string, others: string) => string | undefined;

export const mergeTexts: MergeTexts = (opened, mine, others) =>
  mergeLines(opened.split('\n'), mine.split('\n'), others.split('\n'))?.join('\n');

const written = (items: unknown[]) => items.map((item) => JSON.stringify(item));

/** In a list, each item is a line. */
function mergeValues(
  opened: unknown,
  mine: unknown,
  others: unknown,
  mergeText: MergeTexts,
): unknown {
  if (typeof opened === 'string' && typeof mine === 'string' && typeof others === 'string')
    return mergeText(opened, mine, others);
  if (!Array.isArray(opened) || !Array.isArray(mine) || !Array.isArray(others)) return undefined;
  const merged = mergeLines(written(opened), written(mine), written(others));
  return merged?.map((item): unknown => JSON.parse(item));
}

/** The words in a value of a form, whatever it is made of. */
function wordsIn(value: unknown): string[] {
  if (typeof value === 'string') return value.trim() ? [value] : [];
  if (!value || typeof value !== 'object') return [];
  return Object.entries(value).flatMap(([name, part]) =>
    name.endsWith('_id') ? [] : wordsIn(part),
  );
}

/**
 * Puts what the user has changed in a form on top of what others have saved meanwhile. Where both have changed the same,
 * the user's stays, and what it covers is told.
 */
export function mergeForms<Form extends object>(
  opened: Form,
  mine: Form,
  others: Form,
  mergeText = mergeTexts,
): { form: Form; covered: string } {
  const covered: string[] = [];
  const merged = { ...others };
  for (const name of Object.keys({ ...opened, ...mine }) as (keyof Form)[]) {
    if (isSameValue(mine[name], opened[name]) || isSameValue(mine[name], others[name])) continue;
    merged[name] = mine[name];
    if (isSameValue(others[name], opened[name])) continue;
    const joined = mergeValues(opened[name], mine[name], others[name], mergeText);
    if (joined === undefined) covered.push(...wordsIn(others[name]));
    else merged[name] = joined as Form[keyof Form];
  }
  return { form: merged, covered: covered.join('\n') };
}
