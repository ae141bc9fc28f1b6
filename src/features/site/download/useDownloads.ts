import { useEffect, useState } from 'react';
import { useTranslation } from '#texts/texts.ts';
import {
  type DownloadManifest,
  DownloadManifestUnavailableError,
  fetchDownloadManifest,
} from './downloadManifest.ts';
import {
  fetchLatestReleases,
  ReleaseDiscoveryUnavailableError,
  type ReleaseSet,
} from './latestReleases.ts';

const refreshInterval = 300_000;

interface Known {
  manifest?: DownloadManifest;
  releases?: ReleaseSet;
  /** Why the last load or refresh failed. */
  failure?: unknown;
}

/** Both say themselves what is missing; anything else is a fault that somebody has to look into. */
const isExpected = (failure: unknown) =>
  failure instanceof DownloadManifestUnavailableError ||
  failure instanceof ReleaseDiscoveryUnavailableError;

/** What there is to download. The releases are asked for again while the page is open. */
export function useDownloads(): Known & { reload: () => void } {
  const { language } = useTranslation();
  const [attempt, setAttempt] = useState(0);
  const load = `${language}/${attempt}`;
  const [known, setKnown] = useState<Known & { load: string }>({ load });

  useEffect(() => {
    const leaving = new AbortController();
    const { signal } = leaving;
    let timer: ReturnType<typeof setTimeout>;

    const tell = (news: Known) =>
      setKnown((before) => ({ ...(before.load === load && before), ...news, load }));

    async function start(): Promise<void> {
      const asked = [fetchDownloadManifest(signal), fetchLatestReleases(signal)] as const;
      try {
        const [manifest, releases] = await Promise.all(asked);
        if (signal.aborted) return;
        tell({ manifest, releases });
        timer = setTimeout(refresh, refreshInterval);
      } catch (failure) {
        if (signal.aborted) return;
        if (!isExpected(failure)) console.error('[downloads]', failure);
        tell({ failure });
      }
    }

    async function refresh(): Promise<void> {
      const news = await fetchLatestReleases(signal).then(
        (releases) => ({ releases }),
        (failure: unknown) => ({ failure }),
      );
      if (signal.aborted) return;
      if ('failure' in news) console.error('[downloads:artifact]', news.failure);
      tell(news);
      timer = setTimeout(refresh, refreshInterval);
    }

    void start();
    return () => {
      leaving.abort();
      clearTimeout(timer);
    };
  }, [load]);

  return { ...(known.load === load ? known : {}), reload: () => setAttempt(attempt + 1) };
}
