import { useEffect, useEffectEvent, useRef } from 'react';
import type { Loading } from '#base/loading.ts';
import { useTranslation } from '#i18n/texts.ts';
import { Spinner } from '#ui/base/Spinner.tsx';
import { LoadFailedView } from '#ui/status/LoadFailedView.tsx';
import { scrollParentOf } from './scrollParentOf.ts';

interface MoreRowsProps extends Loading {
  hasMore: boolean;
  /** Set while no further rows may be loaded, because another request has to end first. */
  waiting?: boolean;
  onMore: () => unknown;
}

/** Loads further rows when the end of the list comes near the view. */
export function MoreRows({ hasMore, waiting = false, loading, error, onMore }: MoreRowsProps) {
  const { t } = useTranslation();
  const end = useRef<HTMLDivElement>(null);
  const hasFailed = !loading && error !== undefined;
  const isReady = hasMore && !waiting && !loading && !hasFailed;
  const load = useEffectEvent(() => void onMore());

  useEffect(() => {
    if (!isReady || !('IntersectionObserver' in window)) return undefined;
    const observer = new IntersectionObserver(
      // A busy browser may report several changes at once. The last entry is the current state.
      (entries) => {
        if (entries.at(-1)!.isIntersecting) load();
      },
      { root: scrollParentOf(end.current!), rootMargin: '320px 0px' },
    );
    observer.observe(end.current!);
    return () => observer.disconnect();
  }, [isReady]);

  return (
    <div ref={end} aria-live="polite" className="grid min-h-6 place-items-center py-2 text-muted">
      {loading && (
        <>
          <Spinner size={18} />
          <span className="sr-only">{t('common.loading')}</span>
        </>
      )}
      {hasFailed && (
        <LoadFailedView
          variant="inline"
          cause={error}
          onRetry={() => (waiting ? undefined : onMore())}
        />
      )}
    </div>
  );
}
