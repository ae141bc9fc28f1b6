/*
 * Writes summaries and transcripts as Markdown. Sections are converted to JSON first, so one
 * recursive function can list the contents of any kind of section without knowing its fields.
 */
import type { JsonValue } from '@bufbuild/protobuf';
import {
  type SummarizeDocument,
  type SummarizeTemplate,
  SummarizeTemplateSchema,
} from '#schema/agent/summary/v1/document_pb.ts';
import type { TranscriptSegment } from '#schema/agent/summary/v1/transcript_pb.ts';
import { toJson } from '#schema/runtime.ts';

/** Members that only a program reads. */
const hidden = /^(annotated|source|origin|lastEditedAt|revision|id$)|(Ids?|Ref|Speaker)$/;
const enumName = /^[A-Z]+(_[A-Z]+)+$/;

/** A bullet for each item of a section, whatever its kind, with its parts below it. */
function bulletsOf(item: JsonValue, indent = ''): string[] {
  // Strings end up here too, but their parent's bullet already shows them.
  if (typeof item !== 'object' || item === null) return [];
  // flatMap also unpacks lists, so their entries count as members of the item itself.
  const members = Object.entries(item).flatMap(([name, value]) => (hidden.test(name) ? [] : value));
  const texts = members.filter((each) => typeof each === 'string' && !enumName.test(each));
  const own = texts.length > 0 ? [`${indent}- ${texts.join(': ')}`] : [];
  // An item without a text of its own has no bullet, so its parts stay at its level.
  const below = own.length > 0 ? `${indent}  ` : indent;
  return [...own, ...members.flatMap((each) => bulletsOf(each, below))];
}

function sectionInMarkdown(section: SummarizeTemplate) {
  const { title, ...contents } = toJson(SummarizeTemplateSchema, section);
  return `## ${String(title)}\n\n${bulletsOf(contents).join('\n')}`;
}

export const sectionsInMarkdown = (sections: SummarizeTemplate[]) =>
  sections.map(sectionInMarkdown).join('\n\n');

export const summaryInMarkdown = ({ title, templates }: SummarizeDocument) =>
  `# ${title}\n\n${sectionsInMarkdown(templates)}`;

export const transcriptInMarkdown = (title: string, segments: TranscriptSegment[]) =>
  [
    `# ${title}`,
    ...segments.map(({ speaker, text }) =>
      speaker ? `**${speaker.displayName}:** ${text}` : text,
    ),
  ].join('\n\n');
