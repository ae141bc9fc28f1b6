/*
 * Finishes a WeChat authorization that may have been started by another program.
 * finishWechatReturn handles the query and yields that program, or nothing if the sign-in belongs
 * to this browser, in which case the session is bootstrapped here.
 */
import { useState } from 'react';
import { useNavigate } from 'react-router';
import { useAuthStore } from '#features/account/session/authStore.ts';
import { useTranslation } from '#i18n/texts.ts';
import { Button } from '#ui/base/Button.tsx';
import { Spinner } from '#ui/base/Spinner.tsx';
import { useErrorToast } from '#ui/toast/useErrorToast.ts';
import { finishWechatReturn, type OtherProgram } from './handoff/finishWechatReturn.ts';
import { HandoffScreen } from './handoff/HandoffScreen.tsx';
import { useReturnQuery } from './handoff/useReturnQuery.ts';

/** Handles the redirect from WeChat's authorization page. */
export default function OAuthCallbackPage() {
  const { t } = useTranslation();
  const navigate = useNavigate();
  const reportFailure = useErrorToast();
  const [receiver, setReceiver] = useState<OtherProgram>();

  useReturnQuery(async (query) => {
    const program = await finishWechatReturn(query, navigate, reportFailure);
    // Set before leaving, so that the button is there if the browser stays on this page, for
    // example because it doesn't open the program's address by itself. A program without an
    // address gets neither spinner nor button, just the title.
    setReceiver(program);
    if (program?.address) location.assign(program.address);
    if (!program) void useAuthStore.getState().bootstrap();
  });

  const inTerminal = receiver?.program === 'terminal';
  return (
    <HandoffScreen title={t(inTerminal ? 'login.cliHandoff' : 'login.desktopHandoff')}>
      {!receiver && <Spinner size={24} />}
      {receiver?.address && (
        <Button size="lg" onClick={() => location.assign(receiver.address!)}>
          {t(inTerminal ? 'login.cliReturnToTerminal' : 'login.desktopOpenApp')}
        </Button>
      )}
    </HandoffScreen>
  );
}
