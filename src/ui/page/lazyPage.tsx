import { type ComponentType, useState, useSyncExternalStore } from 'react';
import { chunkReloadFlags, isHeldByRecording, reloadWait } from '#base/chunkReload.ts';
import { isSiteReachable } from '#base/isSiteReachable.ts';
import { useTranslation } from '#i18n/texts.ts';
import { SlowNotice } from '#ui/status/SlowNotice.tsx';
import { lazyPart, type StandInProps } from './lazyPart.tsx';
import { PageSpinner } from './PageSpinner.tsx';

/** After an update a page may have to wait for more than the network. */
function PagePlaceholder({ failure }: StandInProps) {
  const { t } = useTranslation();
  const reason = useSyncExternalStore(reloadWait.follow, reloadWait.reason);
  // A new page would have to wait for the recording, and this one comes with its file.
  const [canRetry] = useState(() => !isHeldByRecording());
  // The error page catches the failure. If a reload waits for the end of the recording, the text below says so instead.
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
 * A page whose module loads when it is first shown. It loads inside the element and not in the router, so that the
 * reload for a missing module happens on the new address.
 */
export const lazyPage = <Props extends object>(
  name: string,
  importer: () => Promise<{ default: ComponentType<Props> }>,
) =>
  lazyPart<Props>(
    name,
    async () => {
      // Firefox remembers a failed import until the page is reloaded, and a recording delays the reload.
      if (isHeldByRecording() && !(await isSiteReachable()))
        throw new Error(`ChunkLoadError: ${name}`);
      return (await importer()).default;
    },
    PagePlaceholder,
  );
