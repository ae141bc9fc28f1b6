import { SummarizeTemplateSchema } from '#schema/agent/summary/v1/document_pb.ts';
import type { FullContentSection } from '#schema/agent/summary/v1/section_notes_pb.ts';
import { fromJson, toJson } from '#schema/runtime.ts';
import { lenientReadOptions } from '#transport/calls/replyChecks.ts';
import { applyTemplateTextEdits } from './applyTemplateTextEdits.ts';

type Json = Record<string, unknown>;

function readFullContent(json: Json) {
  const template = fromJson(SummarizeTemplateSchema, json, lenientReadOptions);
  if (template.template.case !== 'fullContentTemplate')
    throw new Error('full_content template payload is required');
  return { template, content: template.template.value };
}

/** Returns the main text of a summary. */
export const fullContentOf = (json: Json): string => readFullContent(json).content.fullContent;

/** Returns the section with another main text, which has no groups. */
export function fullContentMarkdownTemplate(json: Json, markdown: string): Json {
  const { template, content } = readFullContent(json);
  content.fullContent = markdown;
  content.sections = [];
  content.annotatedFullContent = undefined;
  return toJson(SummarizeTemplateSchema, template);
}

const inMarkdown = ({ title, items }: FullContentSection): string =>
  `## ${title}\n\n${items.map(({ text }) => `- ${text.replaceAll('\n', '\n  ')}`).join('\n')}`;

/** Returns the JSON of an outline with the edited titles and items in it, and in its full text. */
export function applyFullContentTextEdits(json: Json, value: string): Json {
  const { template, content } = readFullContent(applyTemplateTextEdits(json, value));
  content.fullContent = content.sections.map(inMarkdown).join('\n\n');
  content.annotatedFullContent = undefined;
  return toJson(SummarizeTemplateSchema, template);
}
