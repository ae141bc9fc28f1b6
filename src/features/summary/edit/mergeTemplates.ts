import { isRecord } from '#base/isRecord.ts';
import { isSameJson } from '#base/isSameJson.ts';
import type { SummarySection } from '#models/summary/records.ts';
import { applyFullContentTextEdits } from './fullContentTemplates.ts';
import { changeMarks, entryIds } from './sectionMembers.ts';
import { withoutRepeatedTitles } from './withoutRepeatedTitles.ts';

type Json = Record<string, unknown>;
type Template = SummarySection['template_json'];

const hasGroups = ({ sections }: Json): boolean => Array.isArray(sections) && sections.length > 0;

/** Whether a member is derived from other members: the speaker mentions in a text, or the full text of an outline. */
const isDerived = (name: string, holder: Json): boolean =>
  name.startsWith('annotated') || (name === 'fullContent' && hasGroups(holder));

type Versions<Value> = [before: Value, mine: Value, theirs: Value];

/**
 * Merges two versions of a section that were both made from `before`. Returns undefined if both have changed the same
 * text, or if one of them has added or deleted entries of a list that the other has changed.
 */
export function mergeTemplates(...templates: Versions<Template>): Template | undefined {
  let hasConflict = false;

  function mergeRecords(before: Json, mine: Json, theirs: Json): Json {
    // The lists have different entries in the same place.
    hasConflict ||= entryIds.some((id) => before[id] !== mine[id] || before[id] !== theirs[id]);
    const members = Object.keys({ ...before, ...theirs, ...mine }).map((name) => {
      // The service sets these members again when the merged section is saved.
      if (changeMarks.includes(name)) return [name, theirs[name]] as const;
      const isChangedTwice = [mine, theirs].every((each) => !isSameJson(each[name], before[name]));
      const isGone = isChangedTwice && isDerived(name, mine);
      return [name, isGone ? undefined : merge(before[name], mine[name], theirs[name])] as const;
    });
    return Object.fromEntries(members.filter(([, value]) => value !== undefined));
  }

  function merge(...versions: Versions<unknown>): unknown {
    const [before, mine, theirs] = versions;
    if (isSameJson(mine, before)) return theirs;
    if (isSameJson(theirs, before) || isSameJson(theirs, mine)) return mine;
    if (versions.every(isRecord)) return mergeRecords(...(versions as Versions<Json>));
    if (versions.every(Array.isArray)) {
      const [entries, ownEntries, theirEntries] = versions as Versions<unknown[]>;
      if (ownEntries.length === entries.length && theirEntries.length === entries.length)
        return entries.map((entry, index) => merge(entry, ownEntries[index], theirEntries[index]));
    }
    hasConflict = true;
    return undefined;
  }

  // The form leaves out repeated titles, but an edit on the page writes them again. That difference is no conflict.
  const merged = merge(...(templates.map(withoutRepeatedTitles) as Versions<Template>)) as Template;
  if (hasConflict) return undefined;
  const content = merged.fullContentTemplate;
  // Without edits (`[]`), this only writes the full text of an outline again, from its merged groups.
  return isRecord(content) && hasGroups(content) ? applyFullContentTextEdits(merged, '[]') : merged;
}
