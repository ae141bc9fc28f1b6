import type { SummarizeTemplate } from '#schema/agent/summary/v1/document_pb.ts';
import { type AnyMessage, readMember } from './messageMembers.ts';
import { enter } from './setTemplateFieldValue.ts';
import { type TemplateFormField, templateFormFields, textsIn } from './templateFields.ts';

/** Others refer to what stands in these lists. */
const kept = new Set(['nodes', 'edges', 'columns', 'options']);

/** Whoever is named with a statement is no part of it. */
const namesPerson = /(displayName|speaker|assigneeHint)$/i;

/** The entries of all lists, each before those within it. */
const entriesIn = (fields: readonly TemplateFormField[]): TemplateFormField[] =>
  fields.flatMap((field) => {
    const isEntry = typeof field.path.at(-1)?.index === 'number' && !kept.has(field.name);
    const within = entriesIn(field.children ?? []);
    return isEntry ? [field, ...within] : within;
  });

/** An entry that holds nothing but a name says that. */
function hasWords(entry: TemplateFormField): boolean {
  const texts = textsIn([entry]);
  const statements = texts.filter(([key]) => !namesPerson.test(key));
  return (statements.length > 0 ? statements : texts).some(([, text]) => text.trim());
}

/** Whether a section says anything below its title. The headings of columns say nothing by themselves. */
export function saysAnything(template: SummarizeTemplate): boolean {
  const [, ...content] = templateFormFields(template);
  return textsIn(content).some(([key, text]) => !key.includes('.columns.') && text.trim() !== '');
}

/** Takes out of a section the entries that had words when it was `opened`, and have none now. */
export function removeEmptied(template: SummarizeTemplate, opened: SummarizeTemplate): void {
  const before = entriesIn(templateFormFields(opened)).filter(hasWords);
  const spoken = new Set(before.map(({ key }) => key));
  const emptied = entriesIn(templateFormFields(template)).filter(
    (entry) => spoken.has(entry.key) && !hasWords(entry),
  );
  // From the last one on, so that the others keep their places.
  for (const { path } of emptied.toReversed()) {
    const { field, index } = path.at(-1)!;
    const holder = path.slice(0, -1).reduce(enter, template as unknown as AnyMessage);
    (readMember(holder, field) as unknown[]).splice(Number(index), 1);
  }
}
