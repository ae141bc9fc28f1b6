/*
 * Renders the screen between opening the app and having a session, driven by `error` in the auth
 * store. While there is no error it shows a spinner, then a notice if the wait grows long. With an
 * error it shows the message and a retry that runs `bootstrap` again, and for some statuses a way
 * to give up the session.
 */
import { useTranslation } from '#i18n/texts.ts';
import { errorMessage } from '#transport/failures/errorInfo.ts';
import { errorStatus } from '#transport/failures/errors.ts';
import { lastTraceId } from '#transport/failures/traceRing.ts';
import { leaveSession } from '#transport/session/leaveSession.ts';
import { clearTokens } from '#transport/session/tokens.ts';
import { Button } from '#ui/base/Button.tsx';
import { Spinner } from '#ui/base/Spinner.tsx';
import { LoadFailedView } from '#ui/status/LoadFailedView.tsx';
import { SlowNotice } from '#ui/status/SlowNotice.tsx';
import { TraceIdChip } from '#ui/toast/TraceIdChip.tsx';
import { useAuthStore } from './authStore.ts';

/**
 * After 5 seconds the notice offers a retry, which reloads the whole page, since the first
 * `bootstrap` may still be waiting.
 */
function Starting() {
  const { t } = useTranslation();
  return (
    <>
      <output aria-label={t('common.loading')} className="text-muted">
        <Spinner size={32} />
      </output>
      <SlowNotice patienceMs={5000} onRetry={() => location.reload()} />
    </>
  );
}

/**
 * Button that discards the stored session and opens the sign-in page. Needed if a proxy refuses all requests, because
 * the session then can't be restored.
 */
function SignInAnew() {
  const { t } = useTranslation();
  // Removes the tokens before leaving, the same order as in a normal sign-out.
  function leave(): void {
    clearTokens();
    leaveSession({ reason: t('errors.sessionExpired') });
  }
  return (
    <Button variant="secondary" onClick={leave}>
      {t('login.signIn')}
    </Button>
  );
}

/** Shown while the session is being restored, and if that fails. */
export function StartupErrorScreen() {
  // Any value except undefined counts as a failure. An error without a status is treated as 0
  // below, so it offers only the retry, not the new sign-in.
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
          {[401, 403].includes(errorStatus(error) ?? 0) && <SignInAnew />}
          <TraceIdChip traceId={lastTraceId()} />
        </>
      ) : (
        <Starting />
      )}
    </main>
  );
}
