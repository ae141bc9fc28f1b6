/*
 * Completes a connection when the browser comes back from the provider. The query of the address
 * goes to `finishConnect`, whose outcome decides what follows: a success shows a message and moves
 * on to the return path, while a failure stays on this page with a link to the connector settings.
 */
import { useState } from 'react';
import { Link, useNavigate, useParams } from 'react-router';
import { HandoffScreen } from '#features/account/signin/handoff/HandoffScreen.tsx';
import { useReturnQuery } from '#features/account/signin/handoff/useReturnQuery.ts';
import { useTranslation } from '#i18n/texts.ts';
import { Button } from '#ui/base/Button.tsx';
import { Spinner } from '#ui/base/Spinner.tsx';
import { useToast } from '#ui/toast/useToast.ts';
import { connectorsSettingsPath } from './connection.ts';
import { finishConnect } from './finishConnect.ts';

/** Finishes connecting a service. The provider redirects the user to this page. */
export default function ConnectorCallbackPage() {
  const { t } = useTranslation();
  const { provider } = useParams();
  const navigate = useNavigate();
  const show = useToast();
  // Stays undefined on success too, so the spinner remains until the navigation has left the page.
  const [failed, setFailed] = useState<{ failure: string; hint?: string }>();

  useReturnQuery(async (query) => {
    const outcome = await finishConnect(provider, query);
    // `finishConnect` reports an expected failure as a value, so this check must come before
    // `message` and `returnPath` are read.
    if ('failure' in outcome) return setFailed(outcome);
    show(outcome.message, 'success');
    // Replaces the callback address, so going back doesn't open it again with a query that has
    // already been used.
    await navigate(outcome.returnPath, { replace: true });
  });

  return (
    <HandoffScreen
      title={t('assistant.settings.connectors.callback.title', {
        provider: t('assistant.settings.connectors.providers.feishu'),
      })}
    >
      {failed ? (
        <>
          <p>{failed.failure}</p>
          {failed.hint && <p className="text-sm text-muted">{failed.hint}</p>}
          <Button size="lg" asChild>
            <Link to={connectorsSettingsPath} replace>
              {t('assistant.settings.connectors.callback.back')}
            </Link>
          </Button>
        </>
      ) : (
        <Spinner size={24} />
      )}
    </HandoffScreen>
  );
}
