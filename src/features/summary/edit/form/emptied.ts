import {
  type SummarizeTemplate,
  SummarizeTemplateSchema,
} from '#schema/agent/summary/v1/document_pb.ts';
import { clone } from '#schema/runtime.ts';
import { type AnyMessage, readMember } from './messageMembers.ts';
import { enter, type FieldEdit } from './setTemplateFieldValue.ts';
import { type TemplateFormField, textsIn } from './templateFields.ts';

type Fields = readonly TemplateFormField[];

/** Lists whose entries are referenced elsewhere in the section, so that no entry can be removed. */
const referredTo = new Set(['nodes', 'edges', 'columns', 'options']);

const namesPerson = /(displayName|speaker|assigneeHint)$/i;

/** Returns all list entries in these fields. Each entry comes before the entries within it. */
const entriesIn = (fields: Fields): TemplateFormField[] =>
  fields.flatMap((field) => {
    const within = entriesIn(field.children ?? []);
    return typeof field.path.at(-1)?.index === 'number' ? [field, ...within] : within;
  });

/** Whether the user has removed all text from these fields. Names of people count only if there was no other text. */
function isEmptied(fields: Fields, opened: Fields): boolean {
  const hasStatement = (each: Fields) =>
    textsIn(each).some(([key, text]) => text.trim() && !namesPerson.test(key));
  const hasText = (each: Fields) => textsIn(each).some(([, text]) => text.trim());
  return hasStatement(opened) ? !hasStatement(fields) : hasText(opened) && !hasText(fields);
}

function emptiedEntries(fields: Fields, opened: Fields): TemplateFormField[] {
  const before = new Map(entriesIn(opened).map((entry) => [entry.key, entry]));
  return entriesIn(fields).filter((entry) => isEmptied([entry], [before.get(entry.key) ?? entry]));
}

/** Whether a section has lost all its text except the title. The column titles of a table don't count. */
export function isSectionEmptied(fields: Fields, opened: Fields): boolean {
  const [now, before] = [fields, opened].map(([, ...content]) =>
    content.filter(({ name }) => name !== 'columns'),
  );
  return isEmptied(now!, before!);
}

/** Returns the edits, without those that have emptied the section or an entry. */
export function editsWithWords(
  edits: readonly FieldEdit[],
  fields: Fields,
  opened: Fields,
): readonly FieldEdit[] {
  if (isSectionEmptied(fields, opened))
    return edits.filter(({ field, value }) => field.key === 'title' && value.trim());
  const emptied = emptiedEntries(fields, opened).map(({ key }) => key);
  return edits.filter(
    ({ field: { key } }) => !emptied.some((entry) => `${key}.`.startsWith(`${entry}.`)),
  );
}

/** Returns the section without the entries that were emptied. */
export function withoutEmptied(
  template: SummarizeTemplate,
  fields: Fields,
  opened: Fields,
): SummarizeTemplate {
  const left = clone(SummarizeTemplateSchema, template);
  const emptied = emptiedEntries(fields, opened).filter(({ name }) => !referredTo.has(name));
  // Begin with the last entry, because removing an entry changes the index of those after it.
  for (const { path } of emptied.toReversed()) {
    const { field, index } = path.at(-1)!;
    const holder = path.slice(0, -1).reduce(enter, left as unknown as AnyMessage);
    (readMember(holder, field) as unknown[]).splice(Number(index), 1);
  }
  return left;
}
