/*
 * Writes edited texts into the JSON of a section. The path of an edit leads to the object that
 * holds the text, where either a whole field or one string of a list is replaced. All edits go
 * into a copy, so an edit that throws leaves the caller's template as it was.
 */
import { isRecord } from '#base/isRecord.ts';
import { annotationOf } from '#models/summary/annotationOf.ts';
import { SummarizeTemplateSchema } from '#schema/agent/summary/v1/document_pb.ts';
import { fromJson, toJson } from '#schema/runtime.ts';
import { checkedText, readTextEdits, type TextEdit } from './textEdits.ts';

type Json = Record<string, unknown>;

const longestTitle = 512;

/**
 * Follows own properties only: a list index past the end, or a step such as `constructor`, throws.
 */
function holderOf(template: Json, path: readonly (string | number)[]): Json {
  let holder: unknown = template;
  for (const step of path) {
    if (typeof holder !== 'object' || holder === null || !Object.hasOwn(holder, step))
      throw new Error('summary field is missing');
    holder = (holder as Json)[step];
  }
  if (!isRecord(holder)) throw new Error('invalid summary field');
  return holder;
}

function replaceItem(holder: Json, field: string, index: number, text: string): void {
  const list = holder[field];
  if (!Array.isArray(list) || typeof list[index] !== 'string')
    throw new Error('summary item is missing');
  list[index] = text;
  // Annotations belong to the texts by index. If the lengths differ, the match is lost and all of
  // them go.
  const annotations = holder[annotationOf(field)];
  if (Array.isArray(annotations) && annotations.length === list.length)
    annotations[index] = { text };
  else delete holder[annotationOf(field)];
}

function replaceField(holder: Json, field: string, text: string, { mirrorTitle }: TextEdit): void {
  holder[field] = text;
  delete holder[annotationOf(field)];
  if (!mirrorTitle) return;
  // Spreading counts code points, so an emoji such as 😀 counts as one and not as two.
  if (!text || [...text].length > longestTitle) throw new Error('invalid summary title');
  holder.title = text;
  delete holder.annotatedTitle;
}

function apply(template: Json, edit: TextEdit): void {
  const text = checkedText(edit, 'invalid summary text');
  // A path ending in a number means a list item: for ['topics', 0, 'points', 2], the holder is at
  // ['topics', 0], the field is 'points' and the index is 2.
  const index = edit.path.at(-1);
  const isItem = typeof index === 'number';
  const field = isItem ? edit.path.at(-2) : index;
  if (typeof field !== 'string') throw new Error('invalid summary field');
  const holder = holderOf(template, edit.path.slice(0, isItem ? -2 : -1));
  if (isItem) replaceItem(holder, field, index, text);
  else replaceField(holder, field, text, edit);
}

/** Returns the JSON of a section with the edited texts in it. */
export function applyTemplateTextEdits(template: Json, value: string): Json {
  const changed = structuredClone(template);
  for (const edit of readTextEdits(value)) apply(changed, edit);
  return toJson(SummarizeTemplateSchema, fromJson(SummarizeTemplateSchema, changed));
}
