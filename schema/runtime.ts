import * as protobuf from '@bufbuild/protobuf';
import {
  ScalarType,
  type DescEnum,
  type DescField,
  type DescMessage,
  type JsonObject,
  type JsonValue,
  type MessageInitShape,
  type MessageShape,
} from '@bufbuild/protobuf';
import { configureTextEncoding, getTextEncoding } from '@bufbuild/protobuf/wire';

// Accept texts with invalid UTF-8, such as half an emoji. Otherwise the whole message could not be read.
configureTextEncoding({ ...getTextEncoding(), checkUtf8: () => true });

/** Returns a message with the given members. All other members get their default values. */
export function create<Type extends DescMessage>(
  type: Type,
  members?: MessageInitShape<Type>,
): MessageShape<Type> {
  return protobuf.create(type, members && (withWideIntegers(type, members) as typeof members));
}

/**
 * Reads a message from a JSON value or text. Throws if a key or an enum name is unknown, unless `lenient` is set. Use
 * `lenient` for responses of the service, which may be newer than this client.
 */
export function fromJson<Type extends DescMessage>(
  type: Type,
  json: unknown,
  { lenient = false } = {},
): MessageShape<Type> {
  const value = (typeof json === 'string' ? JSON.parse(json) : json) as JsonValue;
  const set = holdsNull(value) ? withoutNulls(type, value) : value;
  return protobuf.fromJson(type, set, { ignoreUnknownFields: lenient });
}

/**
 * Returns a message as JSON. `fieldNames` writes the keys in snake_case, and `defaults` includes members with their
 * default values.
 */
export function toJson<Type extends DescMessage>(
  type: Type,
  message: MessageShape<Type>,
  { fieldNames = false, defaults = false } = {},
): JsonObject {
  const options = { useProtoFieldName: fieldNames, alwaysEmitImplicit: defaults };
  return inDeclaredOrder(type, protobuf.toJson(type, message, options)) as JsonObject;
}

export function fromBinary<Type extends DescMessage>(type: Type, bytes: Uint8Array) {
  return protobuf.fromBinary(type, bytes);
}

export function toBinary<Type extends DescMessage>(type: Type, message: MessageShape<Type>) {
  return protobuf.toBinary(type, message);
}

export function equals<Type extends DescMessage>(
  type: Type,
  one: MessageShape<Type>,
  other: MessageShape<Type>,
): boolean {
  return protobuf.equals(type, one, other);
}

export function clone<Type extends DescMessage>(type: Type, message: MessageShape<Type>) {
  return protobuf.clone(type, message);
}

export interface EnumTypeInfo {
  typeName: string;
  values: { number: number; name: string }[];
}

export interface FieldInfo {
  number: number;
  name: string;
  /** The name of the field in JSON, and of the member in the message object. */
  jsonName: string;
  kind: 'scalar' | 'enum' | 'message' | 'map';
  repeated: boolean;
  /** The type of a scalar field, or of the values in a list or map. */
  scalar?: ScalarType;
  message?: DescMessage;
  enum?: EnumTypeInfo;
  /** The name of the field's group, in which only one field is set at a time. */
  oneof?: string;
}

export interface MessageTypeInfo {
  typeName: string;
  /** The fields in the order of their declaration. */
  fields: FieldInfo[];
  field(jsonName: string): FieldInfo | undefined;
}

const typeInfos = new WeakMap<DescMessage, MessageTypeInfo>();

/** Returns the fields of a message type. Used by code that handles messages of any type. */
export function messageTypeInfo(type: DescMessage): MessageTypeInfo {
  const known = typeInfos.get(type);
  if (known) return known;
  const fields = type.fields.map(fieldInfo);
  const byName = new Map(fields.map((field) => [field.jsonName, field]));
  const info = { typeName: type.typeName, fields, field: (name: string) => byName.get(name) };
  typeInfos.set(type, info);
  return info;
}

function fieldInfo(field: DescField): FieldInfo {
  return {
    number: field.number,
    name: field.name,
    jsonName: field.jsonName,
    kind: field.fieldKind === 'list' ? field.listKind : field.fieldKind,
    repeated: field.fieldKind === 'list',
    scalar: field.scalar,
    message: field.message,
    enum: field.enum && enumTypeInfo(field.enum),
    oneof: field.oneof?.localName,
  };
}

function enumTypeInfo(type: DescEnum): EnumTypeInfo {
  const values = type.values.map(({ number, name }) => ({ number, name }));
  return { typeName: type.typeName, values };
}

/** Whether JSON contains null at any depth. If not, `withoutNulls` doesn't need to copy a long response. */
function holdsNull(json: JsonValue | undefined): boolean {
  if (typeof json !== 'object' || json === null) return json == null;
  return Object.values(json).some(holdsNull);
}

/** Returns the JSON without nulls, which mean "not set". Free-form members keep their nulls. */
function withoutNulls(type: DescMessage, json: JsonValue): JsonValue {
  if (!isRecord(json) || isFreeForm(type)) return json;
  const fields = fieldsByKey(type);
  const set: JsonObject = {};
  for (const [key, value] of Object.entries(json)) {
    const field = fields.get(key);
    if (field && value == null) continue;
    const nested = field && typeof value === 'object';
    set[key] = nested ? eachMessage(field, value, withoutNulls) : value;
  }
  return set;
}

/** Returns the JSON with its keys in the order of their declaration. The library sorts them by field number. */
function inDeclaredOrder(type: DescMessage, json: JsonValue): JsonValue {
  if (!isRecord(json) || isFreeForm(type) || isNumberedInOrder(type)) return json;
  const ordered: JsonObject = {};
  for (const [key, field] of fieldsByKey(type)) {
    if (key in json) ordered[key] = eachMessage(field, json[key]!, inDeclaredOrder);
  }
  return ordered;
}

/** Applies `change` to the message in a member, or to each message in its list or map. Removes null items. */
function eachMessage(
  { fieldKind, message }: DescField,
  json: JsonValue,
  change: (type: DescMessage, json: JsonValue) => JsonValue,
): JsonValue {
  if (message && isFreeForm(message)) return json;
  const changed = (item: JsonValue) => (message ? change(message, item) : item);
  if (fieldKind === 'list' && Array.isArray(json)) {
    return json.filter((item) => item !== null).map(changed);
  }
  if (fieldKind === 'map' && isRecord(json)) {
    const entries = Object.entries(json).filter(([, value]) => value !== null);
    return Object.fromEntries(entries.map(([key, value]) => [key, changed(value)]));
  }
  return changed(json);
}

const numberedInOrder = new WeakMap<DescMessage, boolean>();

/** Whether the field numbers of a message, and of all messages that it can contain, are in the declared order. */
function isNumberedInOrder(type: DescMessage): boolean {
  const known = numberedInOrder.get(type);
  if (known !== undefined) return known;
  const reachable = new Set([type]);
  let inOrder = true;
  for (const { fields } of reachable) {
    fields.forEach(({ number, message }, index) => {
      if (number < (fields[index - 1]?.number ?? 0)) inOrder = false;
      if (message) reachable.add(message);
    });
  }
  numberedInOrder.set(type, inOrder);
  return inOrder;
}

const knownFields = new WeakMap<DescMessage, Map<string, DescField>>();

/** Returns the fields of a message in declared order, by their name in snake_case and by their name in JSON. */
function fieldsByKey(type: DescMessage): Map<string, DescField> {
  let fields = knownFields.get(type);
  if (!fields) {
    fields = new Map(
      type.fields.flatMap((field) => [
        [field.name, field],
        [field.jsonName, field],
      ]),
    );
    knownFields.set(type, fields);
  }
  return fields;
}

/**
 * Returns the members with a bigint for each number in a 64-bit field. The messages of the service contain bigints,
 * and a number never equals a bigint.
 */
function withWideIntegers(type: DescMessage, members: object): object {
  const wide: Record<string, unknown> = { ...members };
  for (const name of Object.keys(wide)) {
    const field = type.field[name];
    const choice = wide[name] as { case: string; value: unknown } | undefined;
    const chosen = choice && type.field[choice.case];
    if (field) wide[name] = widened(field, wide[name]);
    else if (chosen) wide[name] = { ...choice, value: widened(chosen, choice.value) };
  }
  return wide;
}

function widened(field: DescField, value: unknown): unknown {
  if (Array.isArray(value)) return value.map((item) => widenedItem(field, item));
  if (field.fieldKind !== 'map' || !isRecord(value)) return widenedItem(field, value);
  const entries = Object.entries(value).map(([key, item]) => [key, widenedItem(field, item)]);
  return Object.fromEntries(entries);
}

function widenedItem({ scalar, message }: DescField, value: unknown): unknown {
  const wide = scalar === ScalarType.INT64 || scalar === ScalarType.UINT64;
  if (wide && typeof value === 'number') return BigInt(value);
  const plain = message && !isFreeForm(message) && isRecord(value) && !protobuf.isMessage(value);
  return plain ? withWideIntegers(message, value) : value;
}

const freeForms = new Set(
  ['Struct', 'Value', 'ListValue'].map((name) => `google.protobuf.${name}`),
);

/** Whether a type can hold any JSON value, including null. */
function isFreeForm({ typeName }: DescMessage): boolean {
  return freeForms.has(typeName);
}

function isRecord(value: unknown): value is JsonObject {
  return typeof value === 'object' && value !== null && !Array.isArray(value);
}
