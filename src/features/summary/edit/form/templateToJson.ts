import {
  type SummarizeTemplate,
  SummarizeTemplateSchema,
} from '#schema/agent/summary/v1/document_pb.ts';
import { clone, toJson } from '#schema/runtime.ts';

/** The section as it is sent. The whole text of an outline follows its groups. */
export function templateToJson(template: SummarizeTemplate): Record<string, unknown> {
  const sent = clone(SummarizeTemplateSchema, template);
  const content = sent.template;
  if (content.case === 'fullContentTemplate' && content.value.sections.length > 0) {
    const lines = content.value.sections.flatMap(({ title, items }) => [
      title,
      ...items.map(({ text }) => text),
    ]);
    content.value.fullContent = lines.filter(Boolean).join('\n');
    content.value.annotatedFullContent = undefined;
  }
  return toJson(SummarizeTemplateSchema, sent);
}
