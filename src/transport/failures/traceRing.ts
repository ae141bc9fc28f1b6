import { appCallbacks } from '#transport/appCallbacks.ts';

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

/** Which page is shown, for reports that others read; empty where there is none. */
export const currentPagePath = ({ query = false } = {}): string =>
  globalThis.location
    ? appCallbacks.patternAt(location.pathname) + (query ? location.search : '')
    : '';

/** Remembers a failure while the page lives. One without a trace id leaves nothing to remember. */
export function recordTrace(record: Omit<TraceRecord, 'at' | 'page'>): void {
  if (record.trace_id === '') return;
  records.push({ ...record, at: Date.now(), page: currentPagePath() });
  if (records.length > capacity) records.shift();
}

/** The trace id of the newest recorded failure, or the empty text. */
export const lastTraceId = (): string => records.at(-1)?.trace_id ?? '';
