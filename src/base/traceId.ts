import { asText } from './asText.ts';
import { randomBytes, toHex } from './random.ts';

function randomId(length: number): string {
  const bytes = randomBytes(length);
  return bytes.some((byte) => byte !== 0) ? toHex(bytes) : randomId(length);
}

/** Returns a trace id of 32 hexadecimal digits. */
export const newTraceId = (): string => randomId(16);

/** Returns the `traceparent` header for a new step of a trace, as defined by W3C Trace Context. */
export function traceparentFor(traceId: string): string {
  const id = traceId.trim().toLowerCase();
  if (!/^[0-9a-f]{32}$/.test(id) || /^0+$/.test(id)) throw new Error('Invalid W3C trace ID');
  return `00-${id}-${randomId(8)}-01`;
}

export const shortTraceId = (traceId: string): string => traceId.slice(0, 8);

/** Returns the trace id from response headers, which may be a `Headers` object or a plain record. */
export function traceIdFromHeaders(headers: unknown): string {
  const named = headers as { get?: unknown; [name: string]: unknown } | undefined;
  if (typeof named?.get === 'function') return asText(named.get('x-trace-id')).trim();
  return asText(named?.['x-trace-id'] ?? named?.['X-Trace-Id']).trim();
}

/** Returns the trace id from the body of a response, or else from its headers. Empty if neither has one. */
export const traceIdOf = (body: Record<string, unknown> | undefined, headers: unknown): string =>
  asText(body?.trace_id).trim() || asText(body?.traceId).trim() || traceIdFromHeaders(headers);
