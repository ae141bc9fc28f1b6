import { commonLines } from '#base/commonLines.ts';
import { isSameValue } from '#ui/saving/formChanges.ts';

/** Lines of a text, or items of a list, with what has come in their place. */
interface Change {
  start: number;
  end: number;
  items: string[];
}

function changesOf(before: string[], after: string[]): Change[] {
  const changes: Change[] = [];
  let [start, first] = [0, 0];
  for (const [end, last] of [
    ...commonLines(before, after),
    [before.length, after.length],
  ] as const) {
    const items = after.slice(first, last);
    // As many in the place of as many are changed one by one.
    if (items.length === end - start)
      items.forEach((item, index) => {
        const place = start + index;
        changes.push({ start: place, end: place + 1, items: [item] });
      });
    else changes.push({ start, end, items });
    [start, first] = [end + 1, last + 1];
  }
  return changes;
}

const isOneItem = ({ start, end, items }: Change) => end - start === 1 && items.length === 1;

export type MergeTexts = (opened: string, mine: string, others: string) => string | undefined;

/** What two people have made of the same list; nothing where both have changed the same item, and it can't be merged. */
export function mergeLists(
  opened: string[],
  mine: string[],
  others: string[],
  mergeItem: MergeTexts = () => undefined,
): string[] | undefined {
  const changes = [...changesOf(opened, mine), ...changesOf(opened, others)].toSorted(
    (one, other) => one.start - other.start || one.end - other.end,
  );
  const merged: Change[] = [];
  for (const change of changes) {
    const before = merged.at(-1);
    if (before && isSameValue(before, change)) continue;
    if (!before || before.end <= change.start) {
      merged.push(change);
      continue;
    }
    const item =
      isOneItem(before) && isOneItem(change)
        ? mergeItem(opened[change.start]!, before.items[0]!, change.items[0]!)
        : undefined;
    if (item === undefined) return undefined;
    before.items = [item];
  }
  return merged.reduceRight(
    (list, { start, end, items }) => list.toSpliced(start, end - start, ...items),
    opened,
  );
}

export const mergeTexts: MergeTexts = (...versions) => {
  const [opened, mine, others] = versions.map((text) => text.split('\n'));
  return mergeLists(opened!, mine!, others!)?.join('\n');
};

const written = (items: unknown[]) => items.map((item) => JSON.stringify(item));

function mergeValues(
  opened: unknown,
  mine: unknown,
  others: unknown,
  mergeText: MergeTexts,
): unknown {
  if (typeof opened === 'string' && typeof mine === 'string' && typeof others === 'string')
    return mergeText(opened, mine, others);
  if (!Array.isArray(opened) || !Array.isArray(mine) || !Array.isArray(others)) return undefined;
  const merged = mergeLists(written(opened), written(mine), written(others));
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
