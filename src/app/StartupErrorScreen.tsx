/*
 * Shows a spinner until the session store holds an error, then the message with a retry button and
 * a trace id. The retry runs the store's bootstrap again, and this screen follows whatever the
 * store reports next.
 */
import { lastTraceId } from '#transport/http/traceRing.ts';
import { useAuthStore } from '#transport/session/authStore.ts';
import { Button } from '#ui/base/Button.tsx';
import { Spinner } from '#ui/base/Spinner.tsx';
import { useTranslation } from '#ui/i18n/texts.ts';
import { ErrorNotice } from '#ui/status/ErrorNotice.tsx';
import { TraceIdChip } from '#ui/toast/TraceIdChip.tsx';

/** What the signed-in pages show while the session starts, and when it cannot. */
export function StartupErrorScreen() {
  const { t } = useTranslation();
  // The error alone picks the view: without one the screen counts as busy, even if no start is
  // under way.
  const { error, bootstrap } = useAuthStore();
  return (
    <main
      className="grid min-h-dvh place-content-center justify-items-center gap-4 p-6"
      aria-busy={!error}
    >
      {error ? (
        <>
          <ErrorNotice message={error} />
          <Button onClick={() => void bootstrap()}>{t('common.retry')}</Button>
          <TraceIdChip traceId={lastTraceId()} />
        </>
      ) : (
        <output aria-label={t('common.loading')} className="text-muted">
          <Spinner size={32} />
        </output>
      )}
    </main>
  );
}
