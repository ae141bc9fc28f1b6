import {
  type SummarizeTemplate,
  SummarizeTemplateSchema,
} from '#schema/agent/summary/v1/document_pb.ts';
import { create, toJson } from '#schema/runtime.ts';

const isChoice = (text: string) => /^[A-Z]+(_[A-Z\d]+)+$/.test(text);

/** Whether a field only repeats other fields or lines of the transcript. */
const isRepeated = (name: string) => name.startsWith('annotated') || /^sources?$/.test(name);

/** Returns all texts in a section: titles, entries and cells. */
export function sectionTexts({ title, template }: SummarizeTemplate): string[] {
  const texts: string[] = [];
  const section = toJson(
    SummarizeTemplateSchema,
    create(SummarizeTemplateSchema, { title, template }),
  );
  JSON.stringify(section, (name, value: unknown) => {
    if (isRepeated(name)) return undefined;
    if (typeof value === 'string' && !name.endsWith('Id') && !isChoice(value)) texts.push(value);
    return value;
  });
  return texts;
}
