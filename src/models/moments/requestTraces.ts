/*
 * Remembers on this device which request created which moment, and adds that trace id to moments
 * when they are read. The list is read from storage once and then kept in memory; each change
 * replaces both copies through `storeTraces`.
 */
import { isId } from '#base/isId.ts';
import { storedRecord } from '#base/stored.ts';
import type { Moment } from './moment.ts';

/**
 * The trace id of the request that created a moment. The service needs this id to find out what happened during the
 * request.
 */
interface MomentRequestTrace {
  momentId: number;
  traceId: string;
  /** In milliseconds since 1970. */
  capturedAt: number;
}

/**
 * The number of moments whose traces are kept. When one more is added, the oldest drops out.
 */
const capacity = 1000;

/**
 * Also guards the data read from storage, where a single damaged entry is dropped without losing
 * the others. Null is replaced by an empty object, since destructuring null would throw.
 */
const isTrace = (value: unknown): value is MomentRequestTrace => {
  const { momentId, traceId, capturedAt } = (value ?? {}) as Record<string, unknown>;
  return isId(momentId) && /^[\da-f]{32}$/.test(String(traceId)) && Number.isFinite(capturedAt);
};

const stored = storedRecord('vorlane.moment-request-traces.v1', (traces): MomentRequestTrace[] =>
  Array.isArray(traces) ? traces.filter(isTrace) : [],
);

/** Newest first. Undefined until the first use. */
let traces: MomentRequestTrace[] | undefined;

/**
 * Expects the newest trace first, because the cut removes entries from the end.
 */
function storeTraces(newTraces: MomentRequestTrace[]): void {
  traces = newTraces.slice(0, capacity);
  stored.write(traces);
}

const storedTraces = (): MomentRequestTrace[] => (traces ??= stored.read());

const withoutMoment = (momentId: number): MomentRequestTrace[] =>
  storedTraces().filter((trace) => trace.momentId !== momentId);

/**
 * The id is trimmed and put in lower case first, because `isTrace` accepts only lower-case
 * hexadecimal digits. An invalid id changes nothing, so an earlier trace of the moment stays. A
 * valid one replaces it and moves to the front.
 */
export function rememberMomentRequestTrace(momentId: number, traceId: string): void {
  const trace = { momentId, traceId: traceId.trim().toLowerCase(), capturedAt: Date.now() };
  if (isTrace(trace)) storeTraces([trace, ...withoutMoment(momentId)]);
}

/**
 * Returns the same object if no trace is known, otherwise a copy.
 */
export function withMomentRequestTrace(moment: Moment): Moment {
  const trace = storedTraces().find(({ momentId }) => momentId === moment.id);
  return trace ? { ...moment, request_trace_id: trace.traceId } : moment;
}

export function forgetMomentRequestTrace(momentId: number): void {
  const others = withoutMoment(momentId);
  // Storage is written only if a trace was actually removed.
  if (others.length < storedTraces().length) storeTraces(others);
}
