import { isRecord } from '#base/isRecord.ts';
import { entryIds, hiddenMembers } from './sectionMembers.ts';

/** Returns the id of a list entry, or undefined if it has none. */
export const idOf = (entry: unknown): unknown => {
  const name = isRecord(entry) && entryIds.find((each) => entry[each]);
  return name ? entry[name] : undefined;
};

/** Whether a member is written text, and not an id or an enum value. */
const isText = (name: string, value: unknown): boolean =>
  typeof value === 'string' && /\p{Ll}|\p{Lo}/u.test(value) && !name.endsWith('Id');

/** Returns the texts in a value that the user can change, each with the name of its member. */
function textsOf(value: unknown, name = ''): string[] {
  if (hiddenMembers.includes(name)) return [];
  if (Array.isArray(value)) return value.flatMap((each) => textsOf(each, name));
  if (isRecord(value))
    return Object.entries(value).flatMap(([member, each]) => textsOf(each, member));
  return isText(name, value) ? [`${name}:${value}`] : [];
}

/** Whether an entry without an id was replaced by another entry. This is the case if none of its texts is left. */
export function isReplaced(entry: unknown, by: unknown): boolean {
  if (!isRecord(entry) || !isRecord(by)) return false;
  const [texts, newTexts] = [textsOf(entry), textsOf(by)];
  return texts.length > 0 && texts.every((text) => !newTexts.includes(text));
}
