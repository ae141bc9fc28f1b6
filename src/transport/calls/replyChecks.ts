import type { Timestamp } from '@bufbuild/protobuf/wkt';
import { traceIdFromHeaders } from '#base/traceId.ts';
import type { HttpResponse } from '#transport/http/httpRequest.ts';

/** Returns the error for an unusable response: `throw invalidReply('duplicate segment')`. */
export const invalidReply = (problem: string): Error =>
  new Error(`Invalid API response: ${problem}`);

/** Options for reading responses. The service may add fields that this client doesn't know. */
export const lenientReadOptions = { lenient: true } as const;

export function requireResponseBody<Body>(body: Body): NonNullable<Body> {
  if (body === undefined || body === null) throw invalidReply('empty body');
  return body;
}

/** Reads a response. If the response is unusable, the error has the trace id of the response and allows a retry. */
export function readResponse<Result>(
  { data, headers }: HttpResponse,
  read: (json: unknown) => Result,
): Result {
  try {
    // A response without a body arrives as an empty text.
    return read(requireResponseBody(data || undefined));
  } catch (failure) {
    const body = { trace_id: traceIdFromHeaders(headers), retry: { retryable: true } };
    throw Object.assign(failure as Error, { response: { data: body } });
  }
}

/** Returns a part of a response. Throws if the part is missing, and names it: requirePart(reply.hotword, 'hotword'). */
export function requirePart<Part>(part: Part, name: string): NonNullable<Part> {
  if (part === undefined || part === null || part === '') throw invalidReply(`${name} is required`);
  return part;
}

/** Returns a time as ISO 8601 in UTC with milliseconds, or undefined if the time is missing or impossible. */
export function timestampToIso(
  time: Pick<Timestamp, 'seconds' | 'nanos'> | undefined,
): string | undefined {
  if (!time) return undefined;
  const date = new Date(Number(time.seconds) * 1000 + Math.floor(time.nanos / 1_000_000));
  return Number.isNaN(date.getTime()) ? undefined : date.toISOString();
}

/**
 * Converts a time of the service to this device's clock, which may be wrong. Use this before comparing the time with
 * `Date.now()`.
 */
export function timeOnDevice(
  time: Pick<Timestamp, 'seconds' | 'nanos'> | undefined,
  { headers }: Pick<HttpResponse, 'headers'>,
): string | undefined {
  const iso = timestampToIso(time);
  const answeredAt = Date.parse(headers.date ?? '');
  if (!iso || Number.isNaN(answeredAt)) return iso;
  return new Date(Date.parse(iso) + Date.now() - answeredAt).toISOString();
}

/** Converts a 64-bit integer to a number. Throws if the number wouldn't be exact. */
export function toSafeInteger(value: bigint | number | string, field: string): number {
  const number = Number(value);
  if (Number.isSafeInteger(number)) return number;
  throw invalidReply(`${field} ${value} 超出安全整数范围`);
}
