import type { Timestamp } from '@bufbuild/protobuf/wkt';
import type { HttpAnswer } from '#transport/http/httpRequest.ts';
import { traceIdFromHeaders } from '#base/traceId.ts';

/** The failure of a reply that cannot be used: `throw invalidReply('duplicate segment')`. */
export const invalidReply = (problem: string): Error =>
  new Error(`Invalid API response: ${problem}`);

/** How replies are read: the service may add fields that this client does not know. */
export const lenientReadOptions = { lenient: true } as const;

export function requireResponseBody<Body>(body: Body): NonNullable<Body> {
  if (body === undefined || body === null) throw invalidReply('empty body');
  return body;
}

/**
 * Makes something of an answer. One that cannot be used is a failure of the service like any other: it has a trace id,
 * and its wording is not for the user. Another try may bring a sound answer.
 */
export function readAnswer<Result>(
  { data, headers }: HttpAnswer,
  read: (json: unknown) => Result,
): Result {
  try {
    // An answer without a body arrives as an empty text.
    return read(requireResponseBody(data || undefined));
  } catch (failure) {
    const body = { trace_id: traceIdFromHeaders(headers), retry: { retryable: true } };
    throw Object.assign(failure as Error, { response: { data: body } });
  }
}

/** Gives a part of a reply back, or fails and names it: requirePart(reply.hotword, 'hotword'). */
export function requirePart<Part>(part: Part, name: string): NonNullable<Part> {
  if (part === undefined || part === null || part === '') throw invalidReply(`${name} is required`);
  return part;
}

/** ISO 8601 in UTC with milliseconds; nothing for an absent or impossible time. */
export function timestampToIso(
  time: Pick<Timestamp, 'seconds' | 'nanos'> | undefined,
): string | undefined {
  if (!time) return undefined;
  const date = new Date(Number(time.seconds) * 1000 + Math.floor(time.nanos / 1_000_000));
  return Number.isNaN(date.getTime()) ? undefined : date.toISOString();
}

/** The same by the clock of this device, which may be hours off that of the service, for what is to be compared with it. */
export function timeOnDevice(
  time: Pick<Timestamp, 'seconds' | 'nanos'> | undefined,
  { headers }: Pick<HttpAnswer, 'headers'>,
): string | undefined {
  const iso = timestampToIso(time);
  const answeredAt = Date.parse(headers.date ?? '');
  if (!iso || Number.isNaN(answeredAt)) return iso;
  return new Date(Date.parse(iso) + Date.now() - answeredAt).toISOString();
}

/** A 64-bit integer, or one written as text, as a number. Fails where a number would no longer be exact. */
export function toSafeInteger(value: bigint | number | string, field: string): number {
  const number = Number(value);
  if (Number.isSafeInteger(number)) return number;
  throw invalidReply(`${field} ${value} 超出安全整数范围`);
}
