import type { JsonValue } from '@bufbuild/protobuf';
import {
  type SummarizeTemplate,
  SummarizeTemplateSchema,
} from '#schema/agent/summary/v1/document_pb.ts';
import { toJson } from '#schema/runtime.ts';
import { saysNothing, withoutMark } from './summarize.ts';

/** Matches fields that contain data for programs and not for readers. */
const dataField = /^(annotated|source|origin|revision|id$)|(Ids?|Ref|Speaker|At|Ms)$/;
const enumName = /^[A-Z]+(_[A-Z]+)+$/;

/** Returns the lines of a text, without the Markdown marks at their beginnings. */
const linesOf = (markdown: string): string[] =>
  markdown
    .split('\n')
    .map((line) => line.trim())
    .filter((line) => !saysNothing(line))
    .map(withoutMark);

/** Returns the texts in a part of a section, whatever kind of section it is. */
function textsIn(part: JsonValue): string[] {
  if (typeof part === 'string') return enumName.test(part) ? [] : [part];
  if (typeof part !== 'object' || part === null) return [];
  // `fullContent` and `sections` contain the same text, so use only one of them.
  if ('fullContent' in part && !part.sections) return linesOf(String(part.fullContent));
  return Object.entries(part)
    .filter(([name]) => name !== 'fullContent' && !dataField.test(name))
    .flatMap(([, value]) => textsIn(value));
}

/** Returns the texts of a section one by one, without its title. */
export const sectionTexts = (section: SummarizeTemplate): string[] =>
  textsIn(toJson(SummarizeTemplateSchema, { ...section, title: '' }));
