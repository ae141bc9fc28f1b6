import { useCallback, useEffect, useMemo, useState } from 'react';
import { useLocation } from 'react-router';
import { lazyPage } from '#ui/page/lazyPage.tsx';
import { appRoutes } from '#routing/paths.ts';
import { toErrorInfo } from '#transport/failures/errorInfo.ts';
import { useAuthStore } from '#features/account/session/authStore.ts';
import { parseCliLoginRequest } from '#features/account/session/cliSignIn.ts';
import { Button } from '#ui/base/Button.tsx';
import { Spinner } from '#ui/base/Spinner.tsx';
import { useTranslation } from '#texts/texts.ts';
import { ErrorNotice } from '#ui/status/ErrorNotice.tsx';
import { DiagnosticsCopyButton } from '#ui/toast/DiagnosticsCopyButton.tsx';
import { HandoffScreen } from './handoff/HandoffScreen.tsx';
import { sendTicketToTerminal } from './handoff/sendTicketToTerminal.ts';

const LoginPage = lazyPage('login', () => import('./LoginPage.tsx'));

/** Lets a command-line tool of this device sign in as the user. */
export default function CliOAuthPage() {
  const { t } = useTranslation();
  const { pathname, search } = useLocation();
  const request = useMemo(() => parseCliLoginRequest(new URLSearchParams(search)), [search]);
  const authed = useAuthStore((session) => session.authed);
  const bootstrapping = useAuthStore((session) => session.bootstrapping);
  const [address, setAddress] = useState<string>();
  const [failure, setFailure] = useState<unknown>();

  const handOver = useCallback(
    () =>
      sendTicketToTerminal(request!).then((sentTo) => {
        setAddress(sentTo);
        setFailure(undefined);
      }, setFailure),
    [request],
  );
  const ready = request !== undefined && authed && !bootstrapping;
  useEffect(() => {
    if (ready) void handOver();
  }, [ready, handOver]);

  if (!request) {
    return (
      <HandoffScreen title={t('login.cliInvalidRequest')}>
        <Button size="lg" onClick={() => location.assign(appRoutes.home)}>
          {t('common.back')}
        </Button>
      </HandoffScreen>
    );
  }
  if (!authed && !bootstrapping) return <LoginPage returnTo={pathname + search} />;
  return (
    <HandoffScreen title={t('login.cliHandoff')}>
      {failure !== undefined && (
        <>
          <ErrorNotice message={t('common.operationFailed')} onRetry={handOver} />
          <DiagnosticsCopyButton text={toErrorInfo(failure).diagnostics} />
        </>
      )}
      {address && (
        <Button size="lg" onClick={() => location.assign(address)}>
          {t('login.cliReturnToTerminal')}
        </Button>
      )}
      {!address && failure === undefined && <Spinner size={24} />}
    </HandoffScreen>
  );
}
