import { getAppVersion } from '#hosts/facts.ts';
import { currentPagePath, lastTraceId } from './traceRing.ts';

/** Where the user is and what failed last, sent along with feedback. */
export const diagnosticContext = () => ({
  diagnostic_trace_id: lastTraceId(),
  page: currentPagePath({ query: true }),
  app_version: getAppVersion(),
  client_info: globalThis.navigator?.userAgent ?? '',
});
