import { isRecord } from '#base/isRecord.ts';
import type { SummarySection } from '#models/summary/records.ts';
import { applyFullContentTextEdits } from './fullContentTemplates.ts';

type Json = Record<string, unknown>;
type Template = SummarySection['template_json'];

const alike = (one: unknown, other: unknown): boolean =>
  JSON.stringify(one) === JSON.stringify(other);

const hasGroups = ({ sections }: Json): boolean => Array.isArray(sections) && sections.length > 0;

/** What follows from other members: where a text names people, and the whole text of an outline. */
const isDerived = (name: string, holder: Json): boolean =>
  name.startsWith('annotated') || (name === 'fullContent' && hasGroups(holder));

/** What the service notes of each change. */
const isNoted = (name: string): boolean => ['revision', 'origin', 'lastEditedAt'].includes(name);

function mergeRecords(before: Json, mine: Json, theirs: Json): Json {
  const members = Object.keys({ ...before, ...theirs, ...mine }).map((name) => {
    if (isNoted(name)) return [name, theirs[name]] as const;
    const isChangedTwice = [mine, theirs].every((each) => !alike(each[name], before[name]));
    const isGone = isChangedTwice && isDerived(name, mine);
    return [name, isGone ? undefined : merge(before[name], mine[name], theirs[name])] as const;
  });
  return Object.fromEntries(members.filter(([, value]) => value !== undefined));
}

/** The entries from one place to another, and what has come for them. */
interface Change {
  from: number;
  to: number;
  entries: unknown[];
}

function changeOf(before: unknown[], after: unknown[]): Change {
  const most = Math.min(before.length, after.length);
  let from = 0;
  while (from < most && alike(before[from], after[from])) from += 1;
  let kept = 0;
  while (kept < most - from && alike(before.at(-1 - kept), after.at(-1 - kept))) kept += 1;
  return { from, to: before.length - kept, entries: after.slice(from, after.length - kept) };
}

/** The members by which the entries of the lists are known. */
export const ownIds = [
  'id',
  'taskId',
  'nodeId',
  'riskIssueId',
  'conflictId',
  'participantId',
  'knowledgePointId',
  'exampleId',
  'practiceItemId',
  'optionId',
  'columnId',
  'rowId',
];

const idOf = (entry: unknown): unknown => {
  const name = isRecord(entry) && ownIds.find((each) => entry[each]);
  return name ? entry[name] : undefined;
};

const byId = (list: unknown[]) => new Map(list.map((entry) => [idOf(entry), entry]));

/** Entries that have ids stay who they are, wherever they stand: a change never moves on to another one. */
function mergeKnown(before: unknown[], mine: unknown[], theirs: unknown[]): unknown[] {
  const known = byId(before);
  const orderOf = (list: unknown[]) => list.map(idOf).filter((id) => known.has(id));
  const isMyOrder = alike(orderOf(theirs), before.map(idOf));
  const [list, other] = isMyOrder ? [mine, theirs] : [theirs, mine];
  const others = byId(other);
  const merged = list.flatMap((entry) => {
    const id = idOf(entry);
    if (others.has(id)) return [merge(known.get(id), entry, others.get(id))];
    if (!known.has(id)) return [entry];
    return alike(entry, known.get(id)) ? [] : refuse();
  });
  const listed = byId(list);
  other.forEach((entry, place) => {
    const id = idOf(entry);
    if (listed.has(id)) return;
    if (!known.has(id)) merged.splice(place, 0, entry);
    else if (!alike(entry, known.get(id))) refuse();
  });
  return merged;
}

/** Words, and neither an id nor one of a few choices. */
const isText = (name: string, value: unknown): boolean =>
  typeof value === 'string' && /\p{Ll}|\p{Lo}/u.test(value) && !name.endsWith('Id');

/** Whether an entry without an id has given way to another one: nothing is left of what it said. */
function isReplaced(entry: unknown, by: unknown): boolean {
  if (!isRecord(entry) || !isRecord(by)) return false;
  const texts = Object.keys(entry).filter((name) => isText(name, entry[name]));
  return texts.length > 0 && texts.every((name) => by[name] !== entry[name]);
}

function mergeLists(before: unknown[], mine: unknown[], theirs: unknown[]): unknown[] {
  if ([...before, ...mine, ...theirs].every((entry) => idOf(entry) !== undefined))
    return mergeKnown(before, mine, theirs);
  const [first, second] = [changeOf(before, mine), changeOf(before, theirs)].toSorted(
    (one, other) => one.from - other.from || one.to - other.to,
  ) as [Change, Change];
  if (first.to <= second.from)
    return [second, first].reduce(
      (list, { from, to, entries }) => list.toSpliced(from, to - from, ...entries),
      before,
    );
  if ([mine, theirs].some(({ length }) => length !== before.length)) refuse();
  return before.map((entry, index) => {
    const versions = [mine[index], theirs[index]];
    const isChangedTwice = versions.every((version) => !alike(entry, version));
    if (isChangedTwice && versions.some((version) => isReplaced(entry, version))) refuse();
    return merge(entry, mine[index], theirs[index]);
  });
}

function refuse(): never {
  throw new Error('the same words were changed twice');
}

function merge(before: unknown, mine: unknown, theirs: unknown): unknown {
  if (alike(mine, before)) return theirs;
  if (alike(theirs, before) || alike(theirs, mine)) return mine;
  const versions = [before, mine, theirs];
  if (versions.every(isRecord)) return mergeRecords(...(versions as [Json, Json, Json]));
  if (versions.every(Array.isArray))
    return mergeLists(...(versions as [unknown[], unknown[], unknown[]]));
  // A text is a list of lines.
  const areTexts = versions.every((each) => typeof each === 'string');
  if (!areTexts || !versions.some((each) => each.includes('\n'))) return refuse();
  const lines = versions.map((each) => each.split('\n')) as [string[], string[], string[]];
  return mergeLists(...lines).join('\n');
}

/** A section with what two people have made of it since `before`. Fails where both have changed the same words. */
export function mergeTemplates(before: Template, mine: Template, theirs: Template): Template {
  if (theirs === before) return mine;
  const merged = merge(before, mine, theirs) as Template;
  const content = merged.fullContentTemplate;
  return isRecord(content) && hasGroups(content) ? applyFullContentTextEdits(merged, '[]') : merged;
}
