/*
 * Turns a section message into the tree of fields that its form shows. The walk starts at the
 * title and the chosen template, goes through the members of each message, and calls itself again
 * for nested messages and list entries. On the way down it extends a path, which gives each field
 * its key and later leads an edit back to the same value in the message. A context passes down the
 * speaker names, table columns and practice answers on which inner fields depend. Nothing here
 * changes the message: names and blank messages made for display stay in the returned fields.
 */
import { type DescMessage, ScalarType } from '@bufbuild/protobuf';
import { type Timestamp, timestampDate, TimestampSchema } from '@bufbuild/protobuf/wkt';
import { type SpeakerNameMap, speakerNameOf } from '#models/speakers/speakerNames.ts';
import { annotateText } from '#models/summary/annotatedTexts.ts';
import { annotationOf } from '#models/summary/annotationOf.ts';
import { speakersOfNames } from '#models/summary/speakersOfNames.ts';
import type { AnnotatedText } from '#schema/agent/summary/v1/annotated_text_pb.ts';
import {
  type SummarizeTemplate,
  SummarizeTemplateSchema,
} from '#schema/agent/summary/v1/document_pb.ts';
import {
  type TranscriptSpeaker,
  TranscriptSpeakerSchema,
} from '#schema/agent/summary/v1/speaker_pb.ts';
import { type FieldInfo, messageTypeInfo } from '#schema/runtime.ts';
import { hiddenMembers } from '../sectionMembers.ts';
import { contextWithin, type FieldContext } from './fieldContext.ts';
import type { FieldStep, TemplateFormField } from './formField.ts';
import { type AnyMessage, chosenMember, emptyMessage, readMember } from './messageMembers.ts';

/**
 * Durations are stored in milliseconds but edited in minutes. Reading divides by this number and
 * setTemplateFieldValue multiplies by it, so both must use the same one.
 */
export const minuteMs = 60_000;

const isSpeaker = (message: unknown): message is TranscriptSpeaker =>
  (message as AnyMessage | undefined)?.$typeName === TranscriptSpeakerSchema.typeName;

/**
 * The holder is either the speaker itself or a message that keeps a speaker beside the name. In
 * the first case `name` plays no part.
 */
export function speakerOfName(holder: AnyMessage, name: string): TranscriptSpeaker | undefined {
  const speaker = isSpeaker(holder) ? holder : holder[speakersOfNames[name] ?? ''];
  return isSpeaker(speaker) ? speaker : undefined;
}

/** Returns a text with the current names of the speakers, as the page shows it. */
const shown = (value: unknown, annotation: unknown, { names }: FieldContext): unknown =>
  typeof value === 'string'
    ? annotateText(value, annotation as AnnotatedText | undefined, names).text
    : value;

/**
 * For a list or map, the result is itself indexed by the same position or key as the texts.
 */
const annotationIn = (message: AnyMessage, { jsonName }: FieldInfo) =>
  message[annotationOf(jsonName)] as AnyMessage | undefined;

const keyOf = (path: FieldStep[]): string =>
  path
    .map(({ field, index }) =>
      index === undefined ? field.jsonName : `${field.jsonName}.${index}`,
    )
    .join('.');

/**
 * Uses local parts because `new Date` reads a date and time without an offset as local time when
 * the edit is stored. Seconds are dropped.
 */
function localTime(time?: Timestamp): string {
  if (!time) return '';
  const date = timestampDate(time);
  const part = (value: number, length = 2) => String(value).padStart(length, '0');
  // The year needs four digits even while it is being typed: year 2 must become `0002` to be
  // readable again.
  const day = [part(date.getFullYear(), 4), part(date.getMonth() + 1), part(date.getDate())];
  return `${day.join('-')}T${part(date.getHours())}:${part(date.getMinutes())}`;
}

/** Whether the form offers this field. This depends on other values in the same message. */
function isOffered(field: FieldInfo, message: AnyMessage, { practice }: FieldContext): boolean {
  const { jsonName: name, oneof } = field;
  if (hiddenMembers.includes(name) || name.startsWith('annotated')) return false;
  if (oneof === 'template' || name === 'open') return false;
  // The type of the question decides here, not the member that is set, so that a question without
  // an answer still gets a field.
  if (oneof === 'answer' && practice) return name === practice.answer;
  // Offer the answer even if the question is open, so that the user can enter an answer.
  if (oneof && name !== 'answered') return chosenMember(message, oneof) === name;
  // With groups present, an edit of the full text would be lost, because updateOutlineText builds
  // it anew from them.
  const groups = message.sections;
  return name !== 'fullContent' || !Array.isArray(groups) || groups.length === 0;
}

function cellFields(
  path: FieldStep[],
  field: FieldInfo,
  message: AnyMessage,
  context: FieldContext,
): TemplateFormField[] {
  const cells = readMember(message, field) as AnyMessage;
  const annotations = annotationIn(message, field);
  const { columns = new Map<string, string>() } = context;
  // Columns come first, in their order, then cells that belong to no column. Columns a and b with
  // cells a and old give a, b, old.
  const ids = new Set([...columns.keys(), ...Object.keys(cells)]);
  return [...ids].map((index) => {
    const cellPath = [...path, { field, index }];
    const value = String(shown(cells[index] ?? '', annotations?.[index], context));
    const label = columns.get(index);
    return { name: 'cell', key: keyOf(cellPath), path: cellPath, kind: 'text', value, label };
  });
}

/** Returns the form field for a value, or undefined if there is nothing to edit. */
function valueField(
  path: FieldStep[],
  value: unknown,
  context: FieldContext,
): TemplateFormField | undefined {
  const { field } = path.at(-1)!;
  const base = { name: field.jsonName, key: keyOf(path), path };
  // Must come before the check for messages, because a timestamp is a message too and would become
  // a group.
  if (field.message?.typeName === TimestampSchema.typeName)
    return { ...base, kind: 'date', value: localTime(value as Timestamp | undefined) };
  if (field.message) {
    // The blank message is not attached to its parent. Only `enter` creates the real one, when a
    // value inside it is stored.
    const message = (value as AnyMessage | undefined) ?? emptyMessage(field.message);
    const children = messageFields(field.message, message, path, context);
    return children.length > 0 ? { ...base, kind: 'group', value: '', children } : undefined;
  }
  if (field.enum) {
    const { typeName: type, values } = field.enum;
    const options = values.map(({ number, name }) => ({ value: String(number), name, type }));
    return { ...base, kind: 'enum', value: String(value ?? 0), options };
  }
  if (field.scalar === ScalarType.STRING)
    return { ...base, kind: 'text', value: String(value ?? '') };
  if (field.scalar === ScalarType.BOOL || field.scalar === ScalarType.BYTES) return undefined;
  // 2,700,000 ms gives 45. Anything that rounds to 0 shows as an empty field.
  const number = field.jsonName === 'durationMs' ? Math.round(Number(value) / minuteMs) : value;
  return { ...base, kind: 'number', value: number ? String(number) : '' };
}

function memberField(
  field: FieldInfo,
  message: AnyMessage,
  path: FieldStep[],
  context: FieldContext,
): TemplateFormField | undefined {
  const annotations = annotationIn(message, field);
  const speaker = speakerOfName(message, field.jsonName);
  // The current name wins over the stored one. If both are empty, the text of the member itself is
  // shown.
  const name = speaker && (speakerNameOf(speaker, context.names) || speaker.displayName);
  const value = name || shown(readMember(message, field), annotations, context);
  const own = [...path, { field }];
  const base = { name: field.jsonName, key: keyOf(own), path: own };
  if (field.jsonName === 'correctOptionIds') {
    const { options, multiple } = context.practice ?? {};
    return { ...base, kind: 'choices', value: JSON.stringify(value ?? []), options, multiple };
  }
  if (field.kind === 'map') {
    const children = cellFields(path, field, message, context);
    return { ...base, kind: 'group', value: '', children };
  }
  if (!field.repeated) return valueField(own, value, context);
  // The index is the position in the message, even if an element yields no field, so paths stay
  // correct.
  const children = (value as unknown[]).flatMap((element, index) => {
    const displayed = shown(element, annotations?.[index], context);
    return valueField([...path, { field, index }], displayed, context) ?? [];
  });
  return { ...base, kind: 'group', value: '', children };
}

function messageFields(
  type: DescMessage,
  message: AnyMessage,
  path: FieldStep[],
  outerContext: FieldContext,
): TemplateFormField[] {
  const context = contextWithin(type, message, outerContext);
  const { fields } = messageTypeInfo(type);
  // A speaker that has a name member beside it is left out, since editing that name also updates
  // the speaker.
  const speakers = fields.map(({ jsonName }) => speakersOfNames[jsonName]);
  return fields
    .filter(({ jsonName }) =>
      isSpeaker(message) ? jsonName === 'displayName' : !speakers.includes(jsonName),
    )
    .filter((field) => isOffered(field, message, context))
    .flatMap((field) => memberField(field, message, path, context) ?? []);
}

/** Returns the form fields for everything that the user can change in a section, beginning with the title. */
export function templateFormFields(
  template: SummarizeTemplate,
  names: SpeakerNameMap = new Map(),
): TemplateFormField[] {
  const message = template as unknown as AnyMessage;
  const type = messageTypeInfo(SummarizeTemplateSchema);
  // The title must stay first: saysAnything skips the first field to look only at the content.
  const title = type.field('title');
  const titleField = title && memberField(title, message, [], { names });
  if (!titleField) throw new Error('Missing template title');
  const field = type.field(template.template.case ?? '');
  if (!field?.message) return [titleField];
  const content = template.template.value as unknown as AnyMessage;
  return [titleField, ...messageFields(field.message, content, [{ field }], { names })];
}
