import { getAppVersion } from '#hosts/facts.ts';
import { lastTraceId } from './traceRing.ts';

/** Returns the current page, the versions and the last trace id, to send them with feedback. */
export const diagnosticContext = () => ({
  diagnostic_trace_id: lastTraceId(),
  page: location.pathname + location.search,
  app_version: getAppVersion(),
  client_info: globalThis.navigator?.userAgent ?? '',
});
