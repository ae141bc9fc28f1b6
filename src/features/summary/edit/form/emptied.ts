import { annotationOf } from '#models/summary/annotationOf.ts';
import {
  type SummarizeTemplate,
  SummarizeTemplateSchema,
} from '#schema/agent/summary/v1/document_pb.ts';
import { clone } from '#schema/runtime.ts';
import { lastingLists } from '../sectionMembers.ts';
import { type TemplateFormField, textsIn } from './formField.ts';
import { type AnyMessage, readMember } from './messageMembers.ts';
import { enter, type FieldEdit } from './setTemplateFieldValue.ts';

type Fields = readonly TemplateFormField[];

const namesPerson = /(displayName|speaker|assigneeHint)$/i;

/** Returns the main text and all list entries in these fields. Each entry comes before the entries within it. */
const entriesIn = (fields: Fields): TemplateFormField[] =>
  fields.flatMap((field) => {
    const within = entriesIn(field.children ?? []);
    const isEntry = typeof field.path.at(-1)?.index === 'number' || field.name === 'fullContent';
    return isEntry ? [field, ...within] : within;
  });

const textIn = (entry: TemplateFormField) => textsIn([entry]).filter(([, text]) => text.trim());

/** Whether the user has removed all text from an entry. Names of people count only if there was no other text. */
function isEmptied(entry: TemplateFormField, opened: TemplateFormField): boolean {
  const hasText = (each: TemplateFormField) => textIn(each).length > 0;
  const hasStatement = (each: TemplateFormField) =>
    textIn(each).some(([key]) => !namesPerson.test(key));
  return hasStatement(opened) ? !hasStatement(entry) : hasText(opened) && !hasText(entry);
}

function emptiedEntries(fields: Fields, opened: Fields): TemplateFormField[] {
  const before = new Map(entriesIn(opened).map((entry) => [entry.key, entry]));
  return entriesIn(fields).filter((entry) => isEmptied(entry, before.get(entry.key) ?? entry));
}

/** Returns the edits, without those that have cleared an entry. */
export function editsWithWords(
  edits: readonly FieldEdit[],
  fields: Fields,
  opened: Fields,
): readonly FieldEdit[] {
  const emptied = new Map(textsIn(emptiedEntries(fields, opened)));
  return edits.filter(({ field }) => emptied.get(field.key)?.trim() !== '');
}

/** Returns the section without the entries that were emptied. */
export function withoutEmptied(
  template: SummarizeTemplate,
  fields: Fields,
  opened: Fields,
): SummarizeTemplate {
  const remaining = clone(SummarizeTemplateSchema, template);
  // `fullContent` is a text and no list, so it has no entry that could be removed.
  const emptied = emptiedEntries(fields, opened).filter(
    ({ name }) => name !== 'fullContent' && !lastingLists.includes(name),
  );
  // Begin with the last entry, because removing an entry changes the index of those after it.
  for (const { path } of emptied.toReversed()) {
    const { field, index } = path.at(-1)!;
    const holder = path.slice(0, -1).reduce(enter, remaining as unknown as AnyMessage);
    (readMember(holder, field) as unknown[]).splice(Number(index), 1);
    // Speaker mentions are matched to the texts of a list by index.
    (holder[annotationOf(field.jsonName)] as unknown[] | undefined)?.splice(Number(index), 1);
  }
  return remaining;
}
