import { summaryCapabilitiesApi } from './api.ts';
import { onSessionReset, sessionGuard } from '#transport/session/generation.ts';
import type { SummaryCapabilities } from './summaryCapabilities.ts';

let shared: Promise<SummaryCapabilities | null> | undefined;
let known: SummaryCapabilities | undefined;

/** What was loaded in this session, if anything. */
export const cachedSummaryCapabilities = (): SummaryCapabilities | undefined => known;

async function load(): Promise<SummaryCapabilities | null> {
  const isOurs = sessionGuard();
  const ask = () => summaryCapabilitiesApi.getSummaryCapabilities().catch(() => null);
  const capabilities = (await ask()) ?? (isOurs() ? await ask() : null);
  if (isOurs()) known = capabilities ?? undefined;
  if (!capabilities && isOurs()) shared = undefined;
  return capabilities;
}

/** Asks once in a session. Null when the service does not tell, and then the next call asks again. */
export const loadSummaryCapabilities = (): Promise<SummaryCapabilities | null> =>
  (shared ??= load());

onSessionReset(() => {
  shared = undefined;
  known = undefined;
});
