/*
 * Renders one connector as a list item: its status, the buttons allowed in that state, notes on
 * renewal and privacy, the granted permissions and, where allowed, a form for a custom app. The
 * row keeps no state of its own. It derives what it shows from the `connector` record and from the
 * shared `connectors` object, whose `connect` and `disconnect` methods the buttons call. After a
 * change the row looks different because its parent passes in a new record.
 */
import { getPublicSiteOrigin, isNativeShell } from '#hosts/facts.ts';
import { formatDate } from '#i18n/dates.ts';
import { useTranslation } from '#i18n/texts.ts';
import { Button } from '#ui/base/Button.tsx';
import { ReadingDetails } from '#ui/common/ReadingDetails.tsx';
import { CircleAlertIcon, SendIcon } from '#ui/icons/icons.ts';
import type { Connector } from './calls.ts';
import { accountText, needsReauthorizeSoon } from './connection.ts';
import { ConnectorCustomAppForm } from './ConnectorCustomAppForm.tsx';
import { connectorScopeLabel } from './connectorScopeLabel.ts';
import type { Connectors } from './useConnectors.ts';

interface ConnectorRowProps {
  connector: Connector;
  /**
   * The one result of `useConnectors` that the list shares. Calling the hook in each row instead
   * would give every row its own `saving` flag, and two rows could then start changes at the same
   * time.
   */
  connectors: Connectors;
}

export function ConnectorRow({ connector, connectors }: ConnectorRowProps) {
  const { t } = useTranslation();
  const { provider, status, reauthorize_by, granted_scopes, custom_app } = connector;
  // `saving` covers the whole list, so it disables the disconnect button in each row. The connect
  // button needs both values: in the row whose provider is busy it shows as loading, and in the
  // other rows it is merely disabled.
  const { saving, busyProvider } = connectors;
  const name = t(`assistant.settings.connectors.providers.${provider}`);
  // Can only be true for an active connection. In a browser, an active row with 20 days left
  // therefore offers both disconnecting and reconnecting, while one with 60 days left offers only
  // disconnecting.
  const endsSoon = needsReauthorizeSoon(connector);
  // The provider redirects the user to a browser, so a connection can't be made in a native application.
  const canConnect = !isNativeShell();
  // Differs from `isConnected` for an expired connection, which still exists but no longer works:
  // that row can be disconnected as well as reconnected, and it shows no tenant hint.
  const isActive = status === 'active';
  const isConnected = status !== 'not_connected';
  // Both notes about the end of the connection require a date, so neither appears without one.
  // `endsSoon` then chooses between them, so they never appear together.
  const date = formatDate(reauthorize_by);
  return (
    <li className="grid gap-3 p-4">
      <div className="flex flex-wrap items-center gap-3">
        <SendIcon size={18} className="shrink-0 text-muted" />
        <div className="min-w-0 grow basis-[10rem]">
          <h3 className="font-medium">{name}</h3>
          <output className="text-muted">
            {status === 'active' &&
              t('assistant.settings.connectors.statusActive', {
                account: accountText(connector) || name,
              })}
            {status === 'expired' && (
              <span className="flex items-center gap-1.5 text-danger">
                <CircleAlertIcon size={14} />
                {t('assistant.settings.connectors.statusExpired')}
              </span>
            )}
            {status === 'not_connected' && t('assistant.settings.connectors.statusNotConnected')}
          </output>
        </div>
        <div className="flex flex-wrap gap-2">
          {isConnected && (
            <Button
              variant="secondary"
              size="sm"
              disabled={saving}
              onClick={() => void connectors.disconnect(connector)}
            >
              {t('assistant.settings.connectors.disconnect')}
            </Button>
          )}
          {canConnect && (!isActive || endsSoon) && (
            <Button
              size="sm"
              disabled={saving && busyProvider !== provider}
              loading={busyProvider === provider}
              onClick={() => void connectors.connect(provider)}
            >
              {isConnected
                ? t('assistant.settings.connectors.reconnect')
                : t(`assistant.settings.connectors.connect.${provider}`)}
            </Button>
          )}
        </div>
      </div>
      <div className="grid gap-1 text-muted">
        {isActive && date && endsSoon && (
          <p role="alert" className="text-ink">
            {t('assistant.settings.connectors.reauthSoon', { date })}
          </p>
        )}
        {isActive && date && !endsSoon && (
          <p>{t('assistant.settings.connectors.authorizedUntil', { date })}</p>
        )}
        {!canConnect && !isActive && (
          <p className="text-ink">
            {t('assistant.settings.connectors.webOnly', {
              site: getPublicSiteOrigin().replace(/^https?:\/\//, ''),
            })}
          </p>
        )}
        {!isConnected && !custom_app && (
          <p>{t(`assistant.settings.connectors.tenantHint.${provider}`)}</p>
        )}
        <p>{t(`assistant.settings.connectors.privacy.${provider}`)}</p>
      </div>
      {granted_scopes.length > 0 && (
        <ReadingDetails
          label={t('assistant.settings.connectors.scopes', { count: granted_scopes.length })}
        >
          <ul className="grid list-disc gap-1 pl-5">
            {granted_scopes.map((scope) => (
              <li key={scope} data-tooltip={scope}>
                {connectorScopeLabel(scope)}
              </li>
            ))}
          </ul>
        </ReadingDetails>
      )}
      {connector.custom_app_allowed && (
        <ConnectorCustomAppForm connector={connector} connectors={connectors} />
      )}
    </li>
  );
}
