/*
 * Shows the settings section for connectors: an introduction, then the list, with separate
 * displays for loading, a failed load and an empty result. The data and the actions come from
 * `useConnectors`, and each connector is drawn by a `ConnectorRow`.
 */
import { useTranslation } from '#i18n/texts.ts';
import { EmptyState } from '#ui/common/EmptyState.tsx';
import { PlugIcon } from '#ui/icons/icons.ts';
import { PageSection } from '#ui/page/PageSection.tsx';
import { LoadedView } from '#ui/status/LoadedView.tsx';
import { Skeleton } from '#ui/status/Skeleton.tsx';
import { ConnectorRow } from './ConnectorRow.tsx';
import { useConnectors } from './useConnectors.ts';

/** Lists the external services that the assistant can use for the user. */
export function ConnectorsTab() {
  const { t } = useTranslation();
  // Called once here and handed to each row, so that all rows share one saving state and one
  // confirmation dialog. That dialog has to be rendered too, which happens after the list;
  // otherwise disconnecting would wait for an answer the user can't give.
  const connectors = useConnectors();
  const title = t('assistant.settings.tabs.connectors');
  return (
    <PageSection title={title}>
      <p className="text-sm text-muted">{t('assistant.settings.connectors.intro')}</p>
      <LoadedView
        loaded={connectors.loaded}
        variant="inline"
        message={t('assistant.settings.connectors.loadFailed')}
        placeholder={<Skeleton variant="rows" rows={2} />}
      >
        {(known) =>
          known.length === 0 ? (
            <EmptyState compact icon={PlugIcon} title={t('assistant.settings.connectors.empty')} />
          ) : (
            <ul aria-label={title} className="vl-card divide-y divide-line text-sm">
              {known.map((connector) => (
                <ConnectorRow
                  key={connector.provider}
                  connector={connector}
                  connectors={connectors}
                />
              ))}
            </ul>
          )
        }
      </LoadedView>
      {connectors.dialog}
    </PageSection>
  );
}
