import { isRecord } from '#base/isRecord.ts';
import { requireResponseBody } from './replyChecks.ts';

/** A message as JSON. Fields with default values may be missing. */
export type PlainReply<Message> = Message extends readonly (infer Item)[]
  ? PlainReply<Item>[]
  : Message extends object
    ? { [Member in keyof Message]?: PlainReply<Message[Member]> }
    : Message;

/**
 * Reads a small response without the protobuf library, for calls that must not wait until this library has loaded.
 * Field names become camelCase.
 */
export const readPlainReply = <Reply>(body: unknown): Reply =>
  inCamelCase(requireResponseBody(body)) as Reply;

function inCamelCase(json: unknown): unknown {
  if (Array.isArray(json)) return json.map(inCamelCase);
  if (!isRecord(json)) return json;
  return Object.fromEntries(
    Object.entries(json)
      .filter(([, value]) => value !== null)
      .map(([name, value]) => [
        name.replace(/_([a-z])/g, (_, letter: string) => letter.toUpperCase()),
        inCamelCase(value),
      ]),
  );
}
