import { type ComponentType, useState, useSyncExternalStore } from 'react';
import { chunkReloadFlags } from '#base/chunkReload.ts';
import { isSiteReachable } from '#base/isSiteReachable.ts';
import { isHeldByRecording, reloadWait } from '#base/reloadHolds.ts';
import { useTranslation } from '#i18n/texts.ts';
import { SlowNotice } from '#ui/status/SlowNotice.tsx';
import { lazyPart, type StandInProps } from './lazyPart.tsx';
import { PageSpinner } from './PageSpinner.tsx';

/**
 * Shown while a page is loading. If an update has removed the code of the page, the application must reload, but not
 * during a recording.
 */
function PagePlaceholder({ failure }: StandInProps) {
  const { t } = useTranslation();
  const reason = useSyncExternalStore(reloadWait.follow, reloadWait.reason);
  // Offer no retry during a recording, because the reload would have to wait until the recording has ended.
  const [canRetry] = useState(() => !isHeldByRecording());
  // If a reload is waiting for the end of a recording, the text below says so. Otherwise, the error page handles the
  // failure.
  if (failure && !reason) throw failure;
  return (
    <PageSpinner>
      {reason ? (
        <output>{t('errors.pageAfterRecording')}</output>
      ) : (
        canRetry && <SlowNotice patienceMs={10_000} onRetry={chunkReloadFlags.reload} />
      )}
    </PageSpinner>
  );
}

const isChromium = (): boolean => 'userAgentData' in navigator;

/**
 * Creates a page whose code is loaded when the page is first shown. The router must not load the code, so that a reload
 * for a missing module happens at the new address. React's `lazy` isn't used, because it keeps its placeholder for 300
 * ms.
 */
export const lazyPage = <Props extends object>(
  name: string,
  importer: () => Promise<{ default: ComponentType<Props> }>,
) =>
  lazyPart<Props>(
    name,
    async () => {
      // Import nothing while the site can't be reached during a recording. Firefox remembers a failed import until the
      // next reload, which has to wait for the end of the recording. Chromium may find the page in its cache.
      if (!isChromium() && isHeldByRecording() && !(await isSiteReachable()))
        throw new Error(`ChunkLoadError: ${name}`);
      return (await importer()).default;
    },
    PagePlaceholder,
  );
