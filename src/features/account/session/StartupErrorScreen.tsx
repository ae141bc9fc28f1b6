import { useEffect, useState } from 'react';
import { errorMessage } from '#transport/failures/errorInfo.ts';
import { lastTraceId } from '#transport/failures/traceRing.ts';
import { useAuthStore } from './authStore.ts';
import { Spinner } from '#ui/base/Spinner.tsx';
import { useTranslation } from '#i18n/texts.ts';
import { ErrorNotice } from '#ui/status/ErrorNotice.tsx';
import { LoadFailedView } from '#ui/status/LoadFailedView.tsx';
import { TraceIdChip } from '#ui/toast/TraceIdChip.tsx';

/** How long a spinner says enough, in milliseconds. */
const patience = 5000;

function Starting() {
  const { t } = useTranslation();
  const [slow, setSlow] = useState(false);
  useEffect(() => {
    const timer = setTimeout(() => setSlow(true), patience);
    return () => clearTimeout(timer);
  }, []);
  return (
    <>
      <output aria-label={t('common.loading')} className="text-muted">
        <Spinner size={32} />
      </output>
      {slow && <ErrorNotice message={t('errors.api.timeout')} onRetry={() => location.reload()} />}
    </>
  );
}

/** What the signed-in pages show while the session starts, and when it cannot. */
export function StartupErrorScreen() {
  const { error, bootstrap } = useAuthStore();
  const failed = error !== undefined;
  return (
    <main
      className="grid min-h-dvh place-content-center justify-items-center gap-4 p-6"
      aria-busy={!failed}
    >
      {failed ? (
        <>
          <div role="alert">
            <LoadFailedView message={errorMessage(error)} cause={error} onRetry={bootstrap} />
          </div>
          <TraceIdChip traceId={lastTraceId()} />
        </>
      ) : (
        <Starting />
      )}
    </main>
  );
}
