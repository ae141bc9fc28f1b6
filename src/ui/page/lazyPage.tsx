import { Suspense, useEffect, useState, useSyncExternalStore, type ComponentType } from 'react';
import {
  chunkReloadFlags,
  isHeldByRecording,
  loadWithChunkReload,
  reloadWait,
} from '#base/chunkReload.ts';
import { useTranslation } from '#i18n/texts.ts';
import { SlowNotice } from '#ui/status/SlowNotice.tsx';
import { PageSpinner } from './PageSpinner.tsx';

type LazyPage<Props> = ComponentType<Props> & { preload(): Promise<unknown> };

/** After an update a page may have to wait for more than the network. */
function PagePlaceholder() {
  const { t } = useTranslation();
  const reason = useSyncExternalStore(reloadWait.follow, reloadWait.reason);
  // A new page would have to wait for the recording, and this one comes with its file.
  const [canRetry] = useState(() => !isHeldByRecording());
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
export function lazyPage<Props extends object>(
  name: string,
  importer: () => Promise<{ default: ComponentType<Props> }>,
): LazyPage<Props> {
  let loaded: ComponentType<Props> | undefined;
  const load = async () => {
    const module = await importer();
    loaded = module.default;
    return module;
  };
  const preload = async () => {
    await load();
    chunkReloadFlags.clearReloaded(name);
  };

  // Not by `lazy`: that one holds its placeholder for 300 ms, however soon the page is there.
  function PageWithPlaceholder(props: Props) {
    // Chosen once: a page that changed its type would lose its state.
    const [Page, setPage] = useState(() => loaded);
    const [problem, setProblem] = useState<{ failure: unknown }>();
    useEffect(() => {
      if (Page) return;
      // Anew for each visit: what failed without a network can load later.
      loadWithChunkReload(name, load).then(
        (module) => setPage(() => module.default),
        (failure: unknown) => setProblem({ failure }),
      );
    }, [Page]);
    if (problem) throw problem.failure;
    if (!Page) return <PagePlaceholder />;
    return (
      <Suspense fallback={<PageSpinner />}>
        <Page {...props} />
      </Suspense>
    );
  }
  return Object.assign(PageWithPlaceholder, { preload });
}
