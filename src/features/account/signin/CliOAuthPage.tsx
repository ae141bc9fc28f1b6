/*
 * Reads a login request of a command-line tool from the query and shows the screen that fits the
 * session: an error for an invalid request, a spinner while the session starts, the login page, or
 * a question to the signed-in user. If the user allows it, `TerminalSignIn` sends a ticket and
 * then offers a button that opens the address it got in return.
 */
import { useMemo, useState } from 'react';
import { useLocation, useNavigate } from 'react-router';
import {
  type CliLoginRequest,
  parseCliLoginRequest,
} from '#features/account/externalSignIn/cliSignIn.ts';
import { useAuthStore } from '#features/account/session/authStore.ts';
import { useTranslation } from '#i18n/texts.ts';
import { appRoutes } from '#routing/paths.ts';
import { toErrorInfo } from '#transport/failures/errorInfo.ts';
import { Button } from '#ui/base/Button.tsx';
import { Spinner } from '#ui/base/Spinner.tsx';
import { ErrorNotice } from '#ui/status/ErrorNotice.tsx';
import { DiagnosticsCopyButton } from '#ui/toast/DiagnosticsCopyButton.tsx';
import { HandoffScreen } from './handoff/HandoffScreen.tsx';
import { sendTicketToTerminal } from './handoff/sendTicketToTerminal.ts';
import LoginPage from './LoginPage.tsx';

/** Lets a command-line tool on this device sign in as the user. */
export default function CliOAuthPage() {
  const { t } = useTranslation();
  const { pathname, search } = useLocation();
  const request = useMemo(() => parseCliLoginRequest(new URLSearchParams(search)), [search]);
  const authed = useAuthStore((session) => session.authed);
  const bootstrapping = useAuthStore((session) => session.bootstrapping);

  if (!request) {
    return (
      <HandoffScreen title={t('login.cliInvalidRequest')}>
        <Button size="lg" onClick={() => location.assign(appRoutes.home)}>
          {t('common.back')}
        </Button>
      </HandoffScreen>
    );
  }
  // The order matters: a signed-in user gets the question even while `bootstrapping` is true, and
  // the login page waits until it is false, so that it doesn't appear before the session is known.
  if (authed) return <TerminalSignIn request={request} />;
  // The query must be part of `returnTo`, because the request is parsed from it again after the
  // sign-in.
  if (!bootstrapping) return <LoginPage returnTo={pathname + search} />;
  return (
    <HandoffScreen title={t('login.cliHandoff')}>
      <Spinner size={24} />
    </HandoffScreen>
  );
}

/**
 * Asks the user before a ticket is sent, because any link can open this page, and any program can listen on the port.
 */
function TerminalSignIn({ request }: { request: CliLoginRequest }) {
  const { t } = useTranslation();
  const navigate = useNavigate();
  const [sending, setSending] = useState(false);
  const [address, setAddress] = useState<string>();
  const [failure, setFailure] = useState<unknown>();

  // Also serves as the retry of the error screen. The old failure stays set while a new attempt
  // runs, so that screen remains until a ticket has been sent, and a second failure replaces the
  // first.
  async function handOver(): Promise<void> {
    setSending(true);
    try {
      setAddress(await sendTicketToTerminal(request));
      setFailure(undefined);
    } catch (error) {
      setFailure(error);
    } finally {
      setSending(false);
    }
  }

  // Once an address is known, this screen takes precedence over the error and the question, so no
  // further ticket can be sent from here.
  if (address) {
    return (
      <HandoffScreen title={t('login.cliHandoff')}>
        <Button size="lg" onClick={() => location.assign(address)}>
          {t('login.cliReturnToTerminal')}
        </Button>
      </HandoffScreen>
    );
  }
  // Compares with `undefined` because `failure` holds any thrown value, and a falsy one such as
  // `null` must still show the error.
  if (failure !== undefined) {
    return (
      <HandoffScreen title={t('login.cliHandoff')}>
        <ErrorNotice message={t('common.operationFailed')} onRetry={handOver} />
        <DiagnosticsCopyButton text={toErrorInfo(failure).diagnostics} />
      </HandoffScreen>
    );
  }
  // Shows the port from the request, so that the user can see where the ticket would go before
  // allowing it.
  return (
    <HandoffScreen
      title={t('login.cliQuestion')}
      description={t('login.cliQuestionHint', { address: `127.0.0.1:${request.port}` })}
    >
      <div className="flex flex-wrap gap-3">
        <Button size="lg" loading={sending} onClick={handOver}>
          {t('login.cliAllow')}
        </Button>
        <Button
          variant="secondary"
          size="lg"
          onClick={() => navigate(appRoutes.home, { replace: true })}
        >
          {t('common.cancel')}
        </Button>
      </div>
    </HandoffScreen>
  );
}
