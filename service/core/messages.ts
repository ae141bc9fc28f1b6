import {
  ScalarType,
  type DescMessage,
  type JsonObject,
  type JsonValue,
  type MessageInitShape,
} from '@bufbuild/protobuf';
import { create, fromJson, messageTypeInfo, toJson, type FieldInfo } from '#schema/runtime.ts';
import { HttpError } from './httpError.ts';
import type { ApiRequest, Reply } from './routeTypes.ts';

/** Returns a response that contains a message as JSON. */
export function reply<Type extends DescMessage>(
  type: Type,
  members?: MessageInitShape<Type>,
): Reply {
  return { body: toJson(type, create(type, members)) };
}

/** Reads the message of a request: from the query of a GET or DELETE, and from the body of any other request. */
export function read<Type extends DescMessage>(type: Type, { method, query, body }: ApiRequest) {
  const inQuery = method === 'GET' || method === 'DELETE';
  try {
    return fromJson(type, inQuery ? fromQuery(type, query) : body, { lenient: true });
  } catch (failure) {
    throw new HttpError(400, 'INVALID_ARGUMENT', (failure as Error).message);
  }
}

/** Returns a field of a request, or throws if it is missing. */
export function required<Member>(member: Member | undefined, name: string) {
  if (member !== undefined) return member;
  throw new HttpError(400, 'INVALID_ARGUMENT', `The request has no ${name}`);
}

/**
 * Converts a query to the JSON of a message. Understands keys such as `page.limit`, `idempotency[key]` and
 * `statuses[]`, and repeated keys.
 */
function fromQuery(type: DescMessage, query: URLSearchParams) {
  const json: JsonObject = {};
  for (const key of new Set(query.keys())) {
    const [name = '', member] = key.split(/[.[\]]+/).filter(Boolean);
    const field = messageTypeInfo(type).fields.find((each) =>
      [each.name, each.jsonName].includes(name),
    );
    if (!field) continue;
    const values = query.getAll(key).map((text) => fromText(field, text));
    if (member) json[field.name] = { ...(json[field.name] as JsonObject), [member]: values[0]! };
    else json[field.name] = field.repeated ? values : values[0]!;
  }
  return json;
}

function fromText({ kind, scalar }: FieldInfo, text: string): JsonValue {
  if (kind === 'enum' && /^\d+$/.test(text)) return Number(text);
  return scalar === ScalarType.BOOL ? text === 'true' : text;
}
