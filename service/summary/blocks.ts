import type { JsonValue } from '@bufbuild/protobuf';
import {
  type SummarizeTemplate,
  SummarizeTemplateSchema,
} from '#schema/agent/summary/v1/document_pb.ts';
import { toJson } from '#schema/runtime.ts';
import { speakersOfNames } from '#models/summary/speakersOfNames.ts';
import { saysNothing, withoutMark } from './summarize.ts';

/** A line of a summary. */
export interface Block {
  kind: 'heading' | 'item';
  text: string;
  /** Level in a nested list, from 0. */
  depth: number;
}

/** Fields that contain data for programs and not for readers. */
const hidden = /^(annotated|source|origin|revision|id$)|(Ids?|Ref|Speaker|At|Ms)$/;
/** Fields with the name of the person who is responsible for a task, a decision or a risk. */
const responsible = /(assignee|owner)DisplayName$/;
const enumName = /^[A-Z]+(_[A-Z]+)+$/;

/** Returns the lines of a text, without the Markdown marks at their beginnings. */
const linesOf = (markdown: string): string[] =>
  markdown
    .split('\n')
    .map((line) => line.trim())
    .filter((line) => !saysNothing(line))
    .map(withoutMark);

/**
 * Returns the text of a field. For a speaker, this is the current name, which may have changed since the summary was
 * written.
 */
function textIn(part: object, name: string, value: JsonValue): JsonValue {
  const speaker = (part as Record<string, { displayName?: string }>)[speakersOfNames[name] ?? ''];
  const said = speaker?.displayName || value;
  return responsible.test(name) ? `(${String(said)})` : said;
}

/** Returns the contents of a section as nested items, whatever kind of section it is. */
function itemsIn(part: JsonValue, depth = 0): Block[] {
  if (typeof part !== 'object' || part === null) return [];
  if ('fullContent' in part) {
    // `fullContent` and `sections` contain the same text, so use only one of them.
    const { fullContent, sections } = part;
    if (sections) return itemsIn(sections, depth);
    return linesOf(String(fullContent)).map((text) => ({ kind: 'item', text, depth }));
  }
  const members = Object.entries(part).flatMap(([name, value]) =>
    hidden.test(name) ? [] : textIn(part, name, value),
  );
  const texts = members.filter(
    (each, index) =>
      typeof each === 'string' && !enumName.test(each) && members.indexOf(each) === index,
  );
  const text = texts.join(': ').replaceAll(/([.!?。！？]): |: (?=\()/g, '$1 ');
  const own: Block[] = text ? [{ kind: 'item', text, depth }] : [];
  return [...own, ...members.flatMap((each) => itemsIn(each, depth + own.length))];
}

export const sectionsInBlocks = (sections: SummarizeTemplate[]): Block[] =>
  sections.flatMap((section) => {
    const contents = toJson(SummarizeTemplateSchema, { ...section, title: '' });
    return [{ kind: 'heading', text: section.title, depth: 0 }, ...itemsIn(contents)];
  });
