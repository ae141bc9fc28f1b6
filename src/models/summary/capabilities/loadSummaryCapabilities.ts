import { onSessionReset, sessionGuard } from '#transport/session/generation.ts';
import { summaryCapabilitiesApi } from './api.ts';
import type { SummaryCapabilities } from './summaryCapabilities.ts';

let shared: Promise<SummaryCapabilities | null> | undefined;
let loaded: SummaryCapabilities | undefined;

/** Returns the capabilities if they have already been loaded, otherwise undefined. */
export const cachedSummaryCapabilities = (): SummaryCapabilities | undefined => loaded;

async function load(): Promise<SummaryCapabilities | null> {
  const isOurs = sessionGuard();
  const ask = () => summaryCapabilitiesApi.getSummaryCapabilities().catch(() => null);
  const capabilities = (await ask()) ?? (isOurs() ? await ask() : null);
  if (isOurs()) loaded = capabilities ?? undefined;
  if (!capabilities && isOurs()) shared = undefined;
  return capabilities;
}

/**
 * Loads the capabilities once for each signed-in user. Returns null if loading fails, and tries again at the next call.
 */
export const loadSummaryCapabilities = (): Promise<SummaryCapabilities | null> =>
  (shared ??= load());

onSessionReset(() => {
  shared = undefined;
  loaded = undefined;
});
