import { appCallbacks } from '#transport/appCallbacks.ts';

/** An error that the service can look up by its trace id. */
export interface TraceRecord {
  trace_id: string;
  /** Undefined if there was no response. */
  status?: number;
  code: string;
  message: string;
  /** In milliseconds since the epoch. */
  at: number;
  page: string;
}

const capacity = 20;
const records: TraceRecord[] = [];

/** Returns the route pattern of the current page, for reports that other people read. Empty outside a browser. */
export const currentPagePath = (): string =>
  globalThis.location ? appCallbacks.patternAt(location.pathname) : '';

/** Stores an error until the page is closed. Errors without a trace id are ignored. */
export function recordTrace(record: Omit<TraceRecord, 'at' | 'page'>): void {
  if (record.trace_id === '') return;
  records.push({ ...record, at: Date.now(), page: currentPagePath() });
  if (records.length > capacity) records.shift();
}

/** Returns the trace id of the latest stored error, or an empty text. */
export const lastTraceId = (): string => records.at(-1)?.trace_id ?? '';
