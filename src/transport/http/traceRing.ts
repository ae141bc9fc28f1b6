/** A failure that the service can find again by its trace id. */
export interface TraceRecord {
  trace_id: string;
  /** Absent when the service did not answer. */
  status?: number;
  code: string;
  message: string;
  /** In milliseconds since the epoch. */
  at: number;
  page: string;
}

const capacity = 20;
const records: TraceRecord[] = [];

/** The path of the page that is shown; empty where there is none. */
export const currentPagePath = ({ query = false } = {}): string =>
  globalThis.location ? location.pathname + (query ? location.search : '') : '';

/** Remembers a failure while the page lives. One without a trace id leaves nothing to remember. */
export function recordTrace(record: Omit<TraceRecord, 'at' | 'page'>): void {
  if (record.trace_id === '') return;
  records.push({ ...record, at: Date.now(), page: currentPagePath() });
  if (records.length > capacity) records.shift();
}

/** The trace id of the newest recorded failure, or the empty text. */
export const lastTraceId = (): string => records.at(-1)?.trace_id ?? '';

export const shortTraceId = (traceId: string): string => traceId.slice(0, 8);

const trimmedText = (value: unknown): string => (typeof value === 'string' ? value.trim() : '');

/** Takes the headers of an answer, of a `fetch` reply, or a plain record of them. */
export function traceIdFromHeaders(headers: unknown): string {
  const named = headers as { get?: unknown; [name: string]: unknown } | undefined;
  if (typeof named?.get === 'function') return trimmedText(named.get('x-trace-id'));
  return trimmedText(named?.['x-trace-id'] ?? named?.['X-Trace-Id']);
}

/** The trace id that the body of an answer names, else the one of its headers, else the empty text. */
export function traceIdOf(body: unknown, headers: unknown): string {
  const named = body as { trace_id?: unknown; traceId?: unknown } | null | undefined;
  return trimmedText(named?.trace_id) || trimmedText(named?.traceId) || traceIdFromHeaders(headers);
}
