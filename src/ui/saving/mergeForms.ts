import { isRecord } from '#base/isRecord.ts';
import { asText } from '#base/asText.ts';
import { isSameValue } from './formChanges.ts';
import { type Listed, mergeListed, type MergeTexts, mergeLines } from './mergeLists.ts';

const listed = (item: unknown): Listed => ({
  name: isRecord(item)
    ? asText(item.speaker_id) || asText(item.name) || asText(item.type)
    : String(item),
  text: JSON.stringify(item),
});

const mergePerson: MergeTexts = (...versions) => {
  const [opened, mine, others] = versions.map((text) => JSON.parse(text || '{}') as object);
  const { form, covered } = mergeForms(opened!, mine!, others!);
  return covered ? undefined : JSON.stringify(form);
};

function mergeValues(opened: unknown, mine: unknown, others: unknown): unknown {
  if (typeof opened === 'string' && typeof mine === 'string' && typeof others === 'string')
    return mergeLines(opened, mine, others);
  if (!Array.isArray(opened) || !Array.isArray(mine) || !Array.isArray(others)) return undefined;
  const merged = mergeListed(opened.map(listed), mine.map(listed), others.map(listed), mergePerson);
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

/** What others have changed; all of a list from which they have only taken something out. */
function wordsOfOthers(before: unknown, after: unknown): string[] {
  const known = [before].flat();
  const changed = [after].flat().filter((part) => !known.some((each) => isSameValue(each, part)));
  return wordsIn(changed.length > 0 ? changed : after);
}

interface OwnWay<Value> {
  /** Joins what two people have made of it; returns nothing where that cannot be. */
  merge?: (opened: Value, mine: Value, others: Value) => Value | undefined;
  /** What a user reads of a value that is not made of words, as a text or in parts. */
  say?: (value: Value) => unknown;
}

/** For the fields that are more, or less, than their lines. */
export type FieldMergers<Form> = { [Name in keyof Form]?: OwnWay<Form[Name]> };

/**
 * Puts what the user has changed in a form on top of what others have saved meanwhile. Where both have changed the same,
 * the user's stays, and what it covers is told.
 */
export function mergeForms<Form extends object>(
  opened: Form,
  mine: Form,
  others: Form,
  ownWays: FieldMergers<Form> = {},
): { form: Form; covered: string } {
  const covered: string[] = [];
  const merged = { ...others };
  for (const name of Object.keys({ ...opened, ...mine }) as (keyof Form)[]) {
    if (isSameValue(mine[name], opened[name]) || isSameValue(mine[name], others[name])) continue;
    merged[name] = mine[name];
    if (isSameValue(others[name], opened[name])) continue;
    const { merge = mergeValues, say = (value: Form[keyof Form]): unknown => value } =
      ownWays[name] ?? {};
    const joined = merge(opened[name], mine[name], others[name]);
    if (joined === undefined) covered.push(...wordsOfOthers(say(opened[name]), say(others[name])));
    else merged[name] = joined as Form[keyof Form];
  }
  return { form: merged, covered: covered.join('\n') };
}
