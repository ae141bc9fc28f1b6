import {
  type SummarizeTemplate,
  SummarizeTemplateSchema,
} from '#schema/agent/summary/v1/document_pb.ts';
import { clone } from '#schema/runtime.ts';
import { type AnyMessage, readMember } from './messageMembers.ts';
import { enter, type FieldEdit } from './setTemplateFieldValue.ts';
import { type TemplateFormField, textsIn } from './templateFields.ts';

type Fields = readonly TemplateFormField[];

/** Lists whose entries are referred to by others, so that none can be taken out. */
const referredTo = new Set(['nodes', 'edges', 'columns', 'options']);

const namesPerson = /(displayName|speaker|assigneeHint)$/i;

/** Returns the entries of all lists, each before the entries within it. */
const entriesIn = (fields: Fields): TemplateFormField[] =>
  fields.flatMap((field) => {
    const within = entriesIn(field.children ?? []);
    return typeof field.path.at(-1)?.index === 'number' ? [field, ...within] : within;
  });

/** Whether these fields had words in the opened form, and have none now. Names count only where nothing else was said. */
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

/** Whether a section has lost all words below its title. The headings of columns say nothing by themselves. */
export function isSectionEmptied(fields: Fields, opened: Fields): boolean {
  const [now, before] = [fields, opened].map(([, ...content]) =>
    content.filter(({ name }) => name !== 'columns'),
  );
  return isEmptied(now!, before!);
}

/** Returns the edits that emptied neither the section nor one of its entries. */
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
  // From the last one on, so that the others keep their places.
  for (const { path } of emptied.toReversed()) {
    const { field, index } = path.at(-1)!;
    const holder = path.slice(0, -1).reduce(enter, left as unknown as AnyMessage);
    (readMember(holder, field) as unknown[]).splice(Number(index), 1);
  }
  return left;
}
