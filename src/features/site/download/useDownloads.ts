import { useEffect } from 'react';
import { useTranslation } from '#i18n/texts.ts';
import { type Loaded, useLoaded } from '#ui/status/useLoaded.ts';
import type { Downloads } from './downloadEntries.ts';
import { DownloadManifestUnavailableError, fetchDownloadManifest } from './downloadManifest.ts';
import { fetchLatestReleases, ReleaseDiscoveryUnavailableError } from './latestReleases.ts';

const refreshIntervalMs = 300_000;

/** These errors already name their cause. All others are bugs, so they are logged. */
const isExpected = (failure: unknown) =>
  failure instanceof DownloadManifestUnavailableError ||
  failure instanceof ReleaseDiscoveryUnavailableError;

/** Loads the manifest and the releases. The manifest rarely changes, so it is loaded only once for each visit. */
async function fetchDownloads(signal: AbortSignal, before?: Downloads): Promise<Downloads> {
  try {
    const requests = [
      before?.manifest ?? fetchDownloadManifest(signal),
      fetchLatestReleases(signal),
    ] as const;
    const [manifest, releases] = await Promise.all(requests);
    return { manifest, releases };
  } catch (failure) {
    if (!signal.aborted && !isExpected(failure)) console.error('[downloads]', failure);
    throw failure;
  }
}

/** Returns the available downloads, and refreshes them while the page is open. */
export function useDownloads(): Loaded<Downloads> {
  const downloads = useLoaded(useTranslation().language, fetchDownloads);
  const { reload } = downloads;
  useEffect(() => {
    const timer = setInterval(() => void reload(), refreshIntervalMs);
    return () => clearInterval(timer);
  }, [reload]);
  return downloads;
}
