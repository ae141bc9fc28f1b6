import { isRecord } from '#base/isRecord.ts';
import { asText } from '#base/asText.ts';
import { isSameValue } from './formChanges.ts';
import { mergeLines, mergeListed } from './mergeLists.ts';

const nameOf = (item: unknown): string =>
  isRecord(item) ? asText(item.speaker_id) || asText(item.name) || asText(item.type) : String(item);

function mergeItem(opened: unknown = {}, mine: unknown, others: unknown): unknown {
  const { form, replacedText } = mergeForms(opened as object, mine as object, others as object);
  return replacedText ? undefined : form;
}

function mergeValues(opened: unknown, mine: unknown, others: unknown): unknown {
  if (typeof opened === 'string' && typeof mine === 'string' && typeof others === 'string')
    return mergeLines(opened, mine, others);
  if (!Array.isArray(opened) || !Array.isArray(mine) || !Array.isArray(others)) return undefined;
  return mergeListed<unknown>([opened, mine, others], { nameOf, mergeItem });
}

/** Returns all texts in a value of a form, whatever its type. */
function wordsIn(value: unknown): string[] {
  if (typeof value === 'string') return value.trim() ? [value] : [];
  if (!value || typeof value !== 'object') return [];
  return Object.entries(value).flatMap(([name, part]) =>
    name.endsWith('_id') ? [] : wordsIn(part),
  );
}

/** Returns the texts that another user has changed, or the whole list if items were only removed. */
function wordsOfOthers(before: unknown, after: unknown): string[] {
  const partsBefore = [before].flat();
  const changed = [after]
    .flat()
    .filter((part) => !partsBefore.some((each) => isSameValue(each, part)));
  return wordsIn(changed.length > 0 ? changed : after);
}

interface FieldMerger<Value> {
  /** Merges the changes of two people. Returns undefined if this isn't possible. */
  merge?: (opened: Value, mine: Value, others: Value) => Value | undefined;
  /**
   * Describes the other person's value for the user, whose own value has replaced it. Needed if the value isn't text.
   */
  describeReplaced?: (value: Value) => unknown;
}

/** Functions for fields that can't be merged as texts or lists. */
export type FieldMergers<Form> = { [Name in keyof Form]?: FieldMerger<Form[Name]> };

/**
 * Merges the user's changes into a newer version of a form that another user has saved. If both have changed the same
 * field, this user's value stays, and `replacedText` contains the other user's text.
 */
export function mergeForms<Form extends object>(
  opened: Form,
  mine: Form,
  others: Form,
  fieldMergers: FieldMergers<Form> = {},
): { form: Form; replacedText: string } {
  const replacedTexts: string[] = [];
  const merged = { ...others };
  for (const name of Object.keys({ ...opened, ...mine }) as (keyof Form)[]) {
    const isSaved = isSameValue(mine[name], opened[name]) || isSameValue(mine[name], others[name]);
    // Keep a space at the end of a text that nobody else has changed, because the user may be about to type a word.
    if (isSaved && others[name] !== opened[name]) continue;
    merged[name] = mine[name];
    if (isSameValue(others[name], opened[name])) continue;
    const { merge = mergeValues, describeReplaced = (value: Form[keyof Form]): unknown => value } =
      fieldMergers[name] ?? {};
    const joined = merge(opened[name], mine[name], others[name]);
    if (joined === undefined)
      replacedTexts.push(
        ...wordsOfOthers(describeReplaced(opened[name]), describeReplaced(others[name])),
      );
    else merged[name] = joined as Form[keyof Form];
  }
  return { form: merged, replacedText: replacedTexts.join('\n') };
}
