import { type DescMessage, ScalarType } from '@bufbuild/protobuf';
import { timestampFromDate } from '@bufbuild/protobuf/wkt';
import { annotationOf } from '#models/summary/annotationOf.ts';
import {
  type SummarizeTemplate,
  SummarizeTemplateSchema,
} from '#schema/agent/summary/v1/document_pb.ts';
import { clone, type FieldInfo, messageTypeInfo } from '#schema/runtime.ts';
import type { FieldStep, TemplateFormField } from './formField.ts';
import { type AnyMessage, emptyMessage, readMember, writeMember } from './messageMembers.ts';
import { minuteMs, speakerOfName } from './templateFields.ts';

const wideIntegers = new Set([
  ScalarType.INT64,
  ScalarType.UINT64,
  ScalarType.SINT64,
  ScalarType.FIXED64,
  ScalarType.SFIXED64,
]);

function valueOf({ jsonName, kind, scalar }: FieldInfo, text: string): unknown {
  if (jsonName === 'correctOptionIds') return JSON.parse(text);
  if (kind === 'message') return text ? timestampFromDate(new Date(text)) : undefined;
  if (scalar === ScalarType.STRING) return text;
  const unit = jsonName === 'durationMs' ? minuteMs : 1;
  const number = Math.max(0, Number(text) || 0) * unit;
  return scalar && wideIntegers.has(scalar) ? BigInt(Math.round(number)) : number;
}

/** Returns the message to which a step of a path leads. Creates the message if it is missing. */
export function enter(holder: AnyMessage, { field, index }: FieldStep): AnyMessage {
  if (field.kind === 'map') throw new Error('Map fields cannot contain nested messages');
  if (!field.message) throw new Error('Expected a message field');
  const value = readMember(holder, field);
  if (index !== undefined) return (value as AnyMessage[])[Number(index)]!;
  if (value) return value as AnyMessage;
  const created = emptyMessage(field.message);
  writeMember(holder, field, created);
  return created;
}

/** Removes the speaker mentions of a changed text. The other texts of a list or table keep theirs. */
function clearAnnotation(type: DescMessage, holder: AnyMessage, { field, index }: FieldStep): void {
  const annotation = messageTypeInfo(type).field(annotationOf(field.jsonName));
  if (!annotation) return;
  if (index === undefined) return writeMember(holder, annotation, undefined);
  const annotations = readMember(holder, annotation) as AnyMessage;
  if (typeof index === 'string') delete annotations[index];
  else if (annotations[index]) annotations[index] = emptyMessage(annotation.message!);
}

/** Stores a changed name and removes the speaker's ids. With the ids, the page would still show the old name. */
function renameSpeaker(holder: AnyMessage, name: string, text: string): void {
  const speaker = speakerOfName(holder, name);
  if (speaker) Object.assign(speaker, { displayName: text, speakerId: '', sourceSpeakerId: '' });
}

/** Updates `fullContent`, the text that consists of the titles and items of all groups. */
function updateOutlineText({ template: { case: kind, value: content } }: SummarizeTemplate): void {
  if (kind !== 'fullContentTemplate' || content.sections.length === 0) return;
  const lines = content.sections.flatMap(({ title, items }) => [
    title,
    ...items.map(({ text }) => text),
  ]);
  content.fullContent = lines.filter((line) => line.trim()).join('\n');
  content.annotatedFullContent = undefined;
}

/** A value that the user has entered into a field. */
export interface FieldEdit {
  field: Pick<TemplateFormField, 'key' | 'path'>;
  value: string;
}

/** Returns the section with a new value in one field. */
export function setTemplateFieldValue(
  template: SummarizeTemplate,
  { field: { path }, value: text }: FieldEdit,
): SummarizeTemplate {
  const changed = clone(SummarizeTemplateSchema, template);
  const last = path.at(-1)!;
  const { field, index } = last;
  let holder = changed as unknown as AnyMessage;
  let type: DescMessage = SummarizeTemplateSchema;
  for (const step of path.slice(0, -1)) {
    holder = enter(holder, step);
    type = step.field.message!;
  }
  const value = valueOf(field, text);
  if (index === undefined) writeMember(holder, field, value);
  else (readMember(holder, field) as AnyMessage)[index] = value;
  clearAnnotation(type, holder, last);
  renameSpeaker(holder, field.jsonName, text);
  updateOutlineText(changed);
  return changed;
}
