import { errorMessage } from '#transport/failures/errorInfo.ts';
import { lastTraceId } from '#transport/failures/traceRing.ts';
import { useAuthStore } from './authStore.ts';
import { Spinner } from '#ui/base/Spinner.tsx';
import { useTranslation } from '#i18n/texts.ts';
import { LoadFailedView } from '#ui/status/LoadFailedView.tsx';
import { SlowNotice } from '#ui/status/SlowNotice.tsx';
import { TraceIdChip } from '#ui/toast/TraceIdChip.tsx';

function Starting() {
  const { t } = useTranslation();
  return (
    <>
      <output aria-label={t('common.loading')} className="text-muted">
        <Spinner size={32} />
      </output>
      <SlowNotice patience={5000} onRetry={() => location.reload()} />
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
