import { SummarizeTemplateSchema } from '#schema/agent/summary/v1/document_pb.ts';
import type { FullContentSection } from '#schema/agent/summary/v1/section_notes_pb.ts';
import { fromJson, toJson } from '#schema/runtime.ts';
import { lenientReadOptions } from '#transport/calls/replyChecks.ts';
import { checkedText, readTextEdits, type TextEdit } from './textEdits.ts';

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

const longest = { title: 512, item: 2048 };

function apply(groups: FullContentSection[], edit: TextEdit): void {
  const [groupIndex, itemIndex] = edit.path;
  const group = groups[Number(groupIndex)];
  const isTitle = itemIndex === undefined;
  const refusal = 'invalid summary text field';
  if (!group) throw new Error(refusal);
  const limit = isTitle ? longest.title : longest.item;
  const text = checkedText({ ...edit, limit, optional: false }, refusal);
  if (isTitle) {
    group.title = text;
    group.annotatedTitle = undefined;
    return;
  }
  const item = group.items[Number(itemIndex)];
  if (!item) throw new Error('summary text item is missing');
  item.text = text;
  item.annotatedText = undefined;
}

const inMarkdown = ({ title, items }: FullContentSection): string =>
  `## ${title}\n\n${items.map(({ text }) => `- ${text.replaceAll('\n', '\n  ')}`).join('\n')}`;

/** Inserts edited titles and items into a main text that consists of groups. */
export function applyFullContentTextEdits(json: Json, value: string): Json {
  const { template, content } = readFullContent(json);
  for (const edit of readTextEdits(value)) apply(content.sections, edit);
  content.fullContent = content.sections.map(inMarkdown).join('\n\n');
  content.annotatedFullContent = undefined;
  return toJson(SummarizeTemplateSchema, template);
}
