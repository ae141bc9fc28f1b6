import { isRecord } from '#base/isRecord.ts';
import { isSameJson } from '#base/isSameJson.ts';
import type { SummarySection } from '#models/summary/records.ts';
import { mergeLines, mergeListed, mergeLists } from '#ui/saving/mergeLists.ts';
import { applyFullContentTextEdits } from './fullContentTemplates.ts';
import { changeMarks, entryIds, hiddenMembers } from './sectionMembers.ts';
import { withoutRepeatedTitles } from './withoutRepeatedTitles.ts';

type Json = Record<string, unknown>;
type Template = SummarySection['template_json'];

const hasGroups = ({ sections }: Json): boolean => Array.isArray(sections) && sections.length > 0;

/** Whether a member is derived from other members: the speaker mentions in a text, or the full text of an outline. */
const isDerived = (name: string, holder: Json): boolean =>
  name.startsWith('annotated') || (name === 'fullContent' && hasGroups(holder));

function mergeRecords(before: Json, mine: Json, theirs: Json): Json {
  const members = Object.keys({ ...before, ...theirs, ...mine }).map((name) => {
    if (changeMarks.includes(name)) return [name, theirs[name]] as const;
    const isChangedTwice = [mine, theirs].every((each) => !isSameJson(each[name], before[name]));
    const isGone = isChangedTwice && isDerived(name, mine);
    return [name, isGone ? undefined : merge(before[name], mine[name], theirs[name])] as const;
  });
  return Object.fromEntries(members.filter(([, value]) => value !== undefined));
}

const idOf = (entry: unknown): unknown => {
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
function isReplaced(entry: unknown, by: unknown): boolean {
  if (!isRecord(entry) || !isRecord(by)) return false;
  const [texts, newTexts] = [textsOf(entry), textsOf(by)];
  return texts.length > 0 && texts.every((text) => !newTexts.includes(text));
}

type Versions<Value> = [before: Value, mine: Value, theirs: Value];

function mergeEntries(...versions: Versions<unknown[]>): unknown[] {
  // Entries with ids are matched by id, so that a change never moves to another entry.
  const haveIds = versions.flat().every((entry) => idOf(entry) !== undefined);
  const merged = haveIds
    ? mergeListed(versions, { nameOf: (entry) => String(idOf(entry)), mergeItem: merge })
    : mergeLists(...versions);
  if (merged) return merged;
  const [before, mine, theirs] = versions;
  if (haveIds || [mine, theirs].some(({ length }) => length !== before.length)) refuse();
  return before.map((entry, index) => {
    const changed = [mine[index], theirs[index]];
    const isChangedTwice = changed.every((version) => !isSameJson(entry, version));
    if (isChangedTwice && changed.some((version) => isReplaced(entry, version))) refuse();
    return merge(entry, mine[index], theirs[index]);
  });
}

function refuse(): never {
  throw new Error('the same words were changed twice');
}

function merge(...versions: Versions<unknown>): unknown {
  const [before, mine, theirs] = versions;
  if (isSameJson(mine, before)) return theirs;
  if (isSameJson(theirs, before) || isSameJson(theirs, mine)) return mine;
  if (versions.every(isRecord)) return mergeRecords(...(versions as Versions<Json>));
  if (versions.every(Array.isArray)) return mergeEntries(...(versions as Versions<unknown[]>));
  const areTexts = versions.every((each) => typeof each === 'string');
  return (areTexts ? mergeLines(...(versions as Versions<string>)) : undefined) ?? refuse();
}

/** Merges two versions of a section that were both made from `before`. Throws if both have changed the same text. */
export function mergeTemplates(before: Template, mine: Template, theirs: Template): Template {
  if (theirs === before) return mine;
  // The form leaves out repeated titles, but an edit on the page writes them again. That difference is no conflict.
  const merged = merge(
    withoutRepeatedTitles(before),
    withoutRepeatedTitles(mine),
    withoutRepeatedTitles(theirs),
  ) as Template;
  const content = merged.fullContentTemplate;
  return isRecord(content) && hasGroups(content) ? applyFullContentTextEdits(merged, '[]') : merged;
}
