import { getAppVersion } from '#hosts/facts.ts';
import { currentPagePath, lastTraceId } from './traceRing.ts';

/** Returns the current page, the versions and the last trace id, to send them with feedback. */
export const diagnosticContext = () => ({
  diagnostic_trace_id: lastTraceId(),
  page: currentPagePath({ query: true }),
  app_version: getAppVersion(),
  client_info: globalThis.navigator?.userAgent ?? '',
});
