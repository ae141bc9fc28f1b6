import { type ComponentType, useState, useSyncExternalStore } from 'react';
import { chunkReloadFlags, isHeldByRecording, reloadWait } from '#base/chunkReload.ts';
import { isSiteReachable } from '#base/isSiteReachable.ts';
import { useTranslation } from '#i18n/texts.ts';
import { SlowNotice } from '#ui/status/SlowNotice.tsx';
import { lazyPart, type StandInProps } from './lazyPart.tsx';
import { PageSpinner } from './PageSpinner.tsx';

/**
 * Shown while a page is loading. If the page is missing because of an update, the application must reload, and a
 * recording may delay that reload.
 */
function PagePlaceholder({ failure }: StandInProps) {
  const { t } = useTranslation();
  const reason = useSyncExternalStore(reloadWait.follow, reloadWait.reason);
  // During a recording, offer no retry, because the reload would have to wait for the end of the recording. The page
  // still appears as soon as its file has loaded.
  const [canRetry] = useState(() => !isHeldByRecording());
  // If a reload is waiting for the end of a recording, the text below says so. Otherwise, the error page handles the
  // failure.
  if (failure && !reason) throw failure;
  return (
    <PageSpinner>
      {reason ? (
        <output>{t('errors.pageAfterRecording')}</output>
      ) : (
        canRetry && <SlowNotice patience={10_000} onRetry={chunkReloadFlags.reload} />
      )}
    </PageSpinner>
  );
}

/**
 * Creates a page whose code is loaded when the page is first shown. The URL changes before that. So if the code is
 * missing and the application reloads, it opens the new page.
 */
export const lazyPage = <Props extends object>(
  name: string,
  importer: () => Promise<{ default: ComponentType<Props> }>,
) =>
  lazyPart<Props>(
    name,
    async () => {
      // Firefox remembers a failed import until the next reload, and a recording delays that reload. So import nothing
      // while the site can't be reached.
      if (isHeldByRecording() && !(await isSiteReachable()))
        throw new Error(`ChunkLoadError: ${name}`);
      return (await importer()).default;
    },
    PagePlaceholder,
  );
