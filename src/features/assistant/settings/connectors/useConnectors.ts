/*
 * Holds the state and actions behind the connector list. Each action goes through `change`, which
 * records the provider concerned and runs the work under the shared `saving` flag. After a
 * successful call, the actions update the loaded list in place through `put` rather than fetching
 * it again. Actions that take something away ask for confirmation first.
 */
import { useState } from 'react';
import { useTranslation } from '#i18n/texts.ts';
import { useConfirm } from '#ui/sheet/useConfirm.tsx';
import { useLoaded } from '#ui/status/useLoaded.ts';
import { useSaving } from '#ui/toast/useSaving.ts';
import { useToast } from '#ui/toast/useToast.ts';
import { connectorApi } from './api.ts';
import type { Connector, ConnectorProvider } from './calls.ts';
import { connectorsSettingsPath } from './connection.ts';

/** Waits until the user returns from the provider's page. Until then, the button for connecting stays busy. */
const waitForReturn = () =>
  new Promise((resolve) => window.addEventListener('pageshow', resolve, { once: true }));

/** Manages the connected services. Only one change runs at a time. */
export function useConnectors() {
  const { t } = useTranslation();
  const show = useToast();
  const [confirm, dialog] = useConfirm();
  const { saving, save } = useSaving();
  // Keeps its last value when a change ends. The returned `busyProvider` is therefore hidden
  // unless `saving` is true, or a row would go on looking busy.
  const [busyProvider, setBusyProvider] = useState<ConnectorProvider>();
  const loaded = useLoaded('connectors', async () =>
    (await connectorApi.listConnectors()).filter(({ available }) => available),
  );

  /** Runs a change, and returns whether it has succeeded. */
  function change(
    provider: ConnectorProvider,
    work: () => Promise<unknown>,
    failed: string | ((failure: unknown) => string),
  ): Promise<boolean> {
    setBusyProvider(provider);
    return save(work, failed);
  }

  // Swaps the entry with the same provider and keeps the order of the list. A connector that isn't
  // in the list is not added.
  const put = (connector: Connector) =>
    loaded.replace(
      (loaded.value ?? []).map((each) => (each.provider === connector.provider ? connector : each)),
    );

  return {
    loaded,
    dialog,
    saving,
    busyProvider: saving ? busyProvider : undefined,
    change,
    put,

    connect: (provider: ConnectorProvider) =>
      change(
        provider,
        async () => {
          // `assign` only starts the navigation and the code carries on. Without the wait after
          // it, the change would count as finished and the button would become usable while the
          // page is still being left.
          location.assign(await connectorApi.startConnect(provider, connectorsSettingsPath));
          // Resolves if the browser restores this page from its back/forward cache, for example
          // when the user goes back without finishing. The button is then usable again.
          await waitForReturn();
        },
        t('assistant.settings.connectors.startFailed'),
      ),

    async disconnect(connector: Connector): Promise<void> {
      const isConfirmed = await confirm({
        title: t('assistant.settings.connectors.disconnectTitle'),
        description: t('assistant.settings.connectors.disconnectDescription'),
        confirmLabel: t('assistant.settings.connectors.disconnect'),
        danger: true,
      });
      // Leaves before `change`, so a cancelled dialog neither marks the row as busy nor calls the
      // service.
      if (!isConfirmed) return;
      // Only these fields outlast the connection. The new record omits `connected_at` and
      // `reauthorize_by`, which clears the old dates; spreading the whole connector would keep
      // them.
      const { provider, available, custom_app, custom_app_allowed } = connector;
      await change(
        provider,
        async () => {
          // Must succeed before the list changes: if it throws, `put` is skipped and the row still
          // shows the connection.
          await connectorApi.disconnectConnector(provider);
          put({
            provider,
            available,
            custom_app,
            custom_app_allowed,
            status: 'not_connected',
            account_name: '',
            organization_name: '',
            granted_scopes: [],
          });
          show(t('assistant.settings.connectors.disconnected'), 'success');
        },
        t('assistant.settings.connectors.disconnectFailed'),
      );
    },

    async clearCustomApp({ provider }: Connector): Promise<void> {
      const isConfirmed = await confirm({
        title: t('assistant.settings.connectors.customApp.clearTitle'),
        description: t('assistant.settings.connectors.customApp.clearDescription'),
        confirmLabel: t('assistant.settings.connectors.customApp.useOfficial'),
        danger: true,
      });
      if (!isConfirmed) return;
      await change(
        provider,
        async () => {
          // The service returns the updated connector here, so its status is taken from the reply
          // instead of being assumed.
          put(await connectorApi.clearConnectorCustomApp(provider));
          show(t('assistant.settings.connectors.customApp.cleared'), 'success');
        },
        t('assistant.settings.connectors.customApp.clearFailed'),
      );
    },
  };
}

export type Connectors = ReturnType<typeof useConnectors>;
