import { getAppVersion } from '#hosts/facts.ts';
import { bareClient } from '#transport/calls/clients.ts';
import { currentPagePath } from '#transport/failures/traceRing.ts';

export interface ClientErrorReport {
  level: 'error' | 'fatal';
  message: string;
  stack?: string;
  diagnostic_trace_id?: string;
  /** The page that is shown, when not given. */
  page?: string;
}

/** Tells the service about a failure of this client. Never fails itself. */
export async function reportClientError(report: ClientErrorReport): Promise<void> {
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
