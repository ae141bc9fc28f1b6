import {
  type SummarizeTemplate,
  SummarizeTemplateSchema,
} from '#schema/agent/summary/v1/document_pb.ts';
import { clone, toJson } from '#schema/runtime.ts';
import { removeEmptied } from './removeEmptied.ts';

/** The section as it is sent, without what was emptied. The whole text of an outline follows its groups. */
export function templateToJson(
  template: SummarizeTemplate,
  opened: SummarizeTemplate,
): Record<string, unknown> {
  const sent = clone(SummarizeTemplateSchema, template);
  const content = sent.template;
  const isOutline = content.case === 'fullContentTemplate' && content.value.sections.length > 0;
  removeEmptied(sent, opened);
  if (isOutline) {
    const lines = content.value.sections.flatMap(({ title, items }) => [
      title,
      ...items.map(({ text }) => text),
    ]);
    content.value.fullContent = lines.filter(Boolean).join('\n');
    content.value.annotatedFullContent = undefined;
  }
  return toJson(SummarizeTemplateSchema, sent);
}
