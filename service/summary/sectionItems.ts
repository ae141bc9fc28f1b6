import type { JsonValue } from '@bufbuild/protobuf';
import {
  type SummarizeTemplate,
  SummarizeTemplateSchema,
} from '#schema/agent/summary/v1/document_pb.ts';
import { toJson } from '#schema/runtime.ts';
import { speakersOfNames } from '#models/summary/speakersOfNames.ts';
import { saysNothing, withoutMark } from './summarize.ts';

/** A line in a section of a summary. */
interface Item {
  text: string;
  /** Level in a nested list, from 0. */
  depth: number;
}

/** Matches fields that contain data for programs and not for readers. */
const dataField = /^(annotated|source|origin|revision|id$)|(Ids?|Ref|Speaker|At|Ms)$/;
/** Matches fields with the name of the person who is responsible for a task, a decision or a risk. */
const responsibleField = /(assignee|owner)DisplayName$/;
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
function shownValue(part: object, name: string, value: JsonValue): JsonValue {
  const speaker = (part as Record<string, { displayName?: string }>)[speakersOfNames[name] ?? ''];
  const current = speaker?.displayName || value;
  return responsibleField.test(name) ? `(${String(current)})` : current;
}

/** Joins the texts of an entry, for example its title and its explanation, to one line. */
const joinTexts = (texts: string[]) =>
  [...new Set(texts)].join(': ').replaceAll(/([.!?。！？]): |: (?=\()/g, '$1 ');

/**
 * Returns the lines in a part of a section, whatever kind of section it is. The texts of an object become one line, and
 * the objects in it become the lines below.
 */
function itemsIn(part: JsonValue, depth = 0): Item[] {
  if (typeof part !== 'object' || part === null) return [];
  if ('fullContent' in part) {
    // `fullContent` and `sections` contain the same text, so use only one of them.
    const { fullContent, sections } = part;
    if (sections) return itemsIn(sections, depth);
    return linesOf(String(fullContent)).map((text) => ({ text, depth }));
  }
  // The entries of a list are treated as if they were members of this part.
  const values = Object.entries(part)
    .filter(([name]) => !dataField.test(name))
    .flatMap(([name, value]) => shownValue(part, name, value));
  const texts = values.filter((value) => typeof value === 'string' && !enumName.test(value));
  const text = joinTexts(texts as string[]);
  if (!text) return values.flatMap((value) => itemsIn(value, depth));
  return [{ text, depth }, ...values.flatMap((value) => itemsIn(value, depth + 1))];
}

/** Returns the lines of a section without its title. */
export const sectionItems = (section: SummarizeTemplate): Item[] =>
  itemsIn(toJson(SummarizeTemplateSchema, { ...section, title: '' }));
