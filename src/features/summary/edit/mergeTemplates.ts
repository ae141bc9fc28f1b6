import { isRecord } from '#base/isRecord.ts';
import { isSameJson } from '#base/isSameJson.ts';
import type { SummarySection } from '#models/summary/records.ts';
import { mergeLines, mergeListed, mergeLists } from '#ui/saving/mergeLists.ts';
import { applyFullContentTextEdits } from './fullContentTemplates.ts';
import { idOf, isReplaced } from './listEntries.ts';
import { changeMarks } from './sectionMembers.ts';
import { withoutRepeatedTitles } from './withoutRepeatedTitles.ts';

type Json = Record<string, unknown>;
type Template = SummarySection['template_json'];

const hasGroups = ({ sections }: Json): boolean => Array.isArray(sections) && sections.length > 0;

/** Whether a member is derived from other members: the speaker mentions in a text, or the full text of an outline. */
const isDerived = (name: string, holder: Json): boolean =>
  name.startsWith('annotated') || (name === 'fullContent' && hasGroups(holder));

function mergeRecords(before: Json, mine: Json, theirs: Json): Json {
  const members = Object.keys({ ...before, ...theirs, ...mine }).map((name) => {
    // The service sets these members again when the merged section is saved.
    if (changeMarks.includes(name)) return [name, theirs[name]] as const;
    const isChangedTwice = [mine, theirs].every((each) => !isSameJson(each[name], before[name]));
    const isGone = isChangedTwice && isDerived(name, mine);
    return [name, isGone ? undefined : merge(before[name], mine[name], theirs[name])] as const;
  });
  return Object.fromEntries(members.filter(([, value]) => value !== undefined));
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
  // Without edits (`[]`), this only writes the full text of an outline again, from its merged groups.
  return isRecord(content) && hasGroups(content) ? applyFullContentTextEdits(merged, '[]') : merged;
}
