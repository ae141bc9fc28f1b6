import { getAppVersion } from '#hosts/facts.ts';
import { bareClient } from '#transport/calls/clients.ts';
import { currentPagePath, lastTraceId } from '#transport/failures/traceRing.ts';

interface ClientErrorReport {
  level: 'error' | 'fatal';
  message: string;
  stack?: string;
  diagnostic_trace_id?: string;
  /** The default is the current page. */
  page?: string;
}

/** Reports an error of this client to the service. Never throws. */
async function reportClientError(report: ClientErrorReport): Promise<void> {
  const { level, message, stack = '', diagnostic_trace_id = '', page = currentPagePath() } = report;
  await bareClient
    .post('/client-errors', {
      level,
      message,
      stack,
      diagnostic_trace_id,
      page,
      app_version: getAppVersion(),
      client_info: navigator.userAgent,
    })
    .catch(() => {});
}

const bucketSize = 3;
const refillIntervalMs = 2000;
const quietTimeMs = 60_000;
const pageLimit = 40;
const maxDetails = 8000;

let tokens = bucketSize;
let refilledAt = performance.now();
let reports = 0;
const reportedAt = new Map<string, number>();

/** Whether another report may be sent. The limit keeps a page with repeated errors from flooding the service. */
function takeBudget(key: string): boolean {
  const now = performance.now();
  if (reports >= pageLimit || now - (reportedAt.get(key) ?? -Infinity) < quietTimeMs) return false;
  tokens = Math.min(bucketSize, tokens + (now - refilledAt) / refillIntervalMs);
  refilledAt = now;
  if (tokens < 1) return false;
  tokens -= 1;
  reports += 1;
  reportedAt.set(key, now);
  return true;
}

function writeDetails(details: unknown): string {
  try {
    const write = (_: string, value: unknown) =>
      typeof value === 'bigint' ? String(value) : value;
    return JSON.stringify(details, write) ?? '';
  } catch {
    return '';
  }
}

/** Sends a report, unless there were too many or the same one was sent within the last minute. */
export function reportWithinBudget(
  key: string,
  { stack = '', ...report }: Omit<ClientErrorReport, 'diagnostic_trace_id' | 'page'>,
): void {
  if (!takeBudget(key)) return;
  void reportClientError({
    ...report,
    stack: stack.slice(0, maxDetails),
    diagnostic_trace_id: lastTraceId(),
  });
}

/** Reports an error that the user may never see. `kind` names the area, and `message` is usually a code. */
export const reportClientErrorThrottled = (kind: string, message: string, details: unknown): void =>
  reportWithinBudget(`${kind}:${message}`, {
    level: 'error',
    message: `[${kind}] ${message}`,
    stack: writeDetails(details),
  });
