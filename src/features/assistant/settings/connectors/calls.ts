/*
 * Makes the HTTP calls for connectors and translates between the generated protobuf messages and
 * the plain `Connector` record that the settings use. Requests turn the provider's word into its
 * enum value; replies pass through `mapConnector`, which does the reverse and turns timestamps
 * into ISO text. Connecting takes two calls: `startConnect` yields the address to open, and
 * `completeConnect` later trades the code and state from the redirect for the finished connector.
 */
import { enumValue, enumWord, type WordOf } from '#schema/readers/enumWords.ts';
import {
  ClearCustomAppRequestSchema,
  ClearCustomAppResponseSchema,
  CompleteConnectRequestSchema,
  CompleteConnectResponseSchema,
  ConnectionStatus,
  type Connector as ConnectorMessage,
  ConnectorProvider as ProviderEnum,
  DisconnectRequestSchema,
  ListConnectorsResponseSchema,
  SetCustomAppRequestSchema,
  SetCustomAppResponseSchema,
  StartConnectRequestSchema,
  StartConnectResponseSchema,
} from '#schema/vorlane/connector/v1/connector_pb.ts';
import { apiCall, messageBody } from '#transport/calls/apiCall.ts';
import { invalidReply, timestampToIso } from '#transport/calls/replyChecks.ts';

export type ConnectorProvider = WordOf<typeof ProviderEnum>;

/** An external service that the assistant can use with the user's account there. */
export interface Connector {
  provider: ConnectorProvider;
  /** Whether the user may connect this service. */
  available: boolean;
  /**
   * An expired connection keeps its own status here, distinct from 'not_connected', because the
   * user can still disconnect it.
   */
  status: WordOf<typeof ConnectionStatus>;
  account_name: string;
  organization_name: string;
  /** The permissions that the user has granted. */
  granted_scopes: string[];
  connected_at?: string;
  /** The time at which the connection ends unless the user renews it. */
  reauthorize_by?: string;
  /** The user's own app at the provider, used instead of the official one. */
  custom_app?: { app_id: string; configured_at?: string };
  custom_app_allowed: boolean;
}

/**
 * Returns undefined for a missing message or a provider without a known word, and leaves it to the
 * caller whether that is an error. A status without a known word becomes 'not_connected', and a
 * custom app with an empty app ID counts as no custom app.
 */
function mapConnector(message?: ConnectorMessage): Connector | undefined {
  const provider = enumWord(ProviderEnum, message?.provider);
  if (!message || !provider) return undefined;
  const { customApp } = message;
  return {
    provider,
    available: message.available,
    status: enumWord(ConnectionStatus, message.status) ?? 'not_connected',
    account_name: message.accountName,
    organization_name: message.organizationName,
    granted_scopes: message.grantedScopes,
    connected_at: timestampToIso(message.connectedAt),
    reauthorize_by: timestampToIso(message.reauthorizeBy),
    custom_app: customApp?.appId
      ? { app_id: customApp.appId, configured_at: timestampToIso(customApp.configuredAt) }
      : undefined,
    custom_app_allowed: message.customAppAllowed,
  };
}

/**
 * Reads replies that must contain exactly one connector. Unlike in the list, an entry that can't
 * be mapped is an error here, since there would be nothing to show as the result of the change.
 */
function readConnector({ connector }: { connector?: ConnectorMessage }): Connector {
  const mapped = mapConnector(connector);
  if (mapped) return mapped;
  throw invalidReply('connector missing');
}

const valueOf = (provider: ConnectorProvider) => enumValue(ProviderEnum, provider);

/** Returns all services that can be connected, except for providers that this client doesn't know. */
export const listConnectors = () =>
  apiCall('GET', '/connectors', {
    reply: ListConnectorsResponseSchema,
    mayBeEmpty: true,
    // An empty array makes `flatMap` drop the entry, so three messages of which one has an unknown
    // provider give two connectors instead of failing the whole list.
    read: ({ connectors }) => connectors.flatMap((each) => mapConnector(each) ?? []),
  });

/** Returns the address of the page on which the user grants the permissions. */
export const startConnect = (provider: ConnectorProvider, returnPath: string) =>
  apiCall('POST', '/connectors:start', {
    body: messageBody(StartConnectRequestSchema, { provider: valueOf(provider), returnPath }),
    reply: StartConnectResponseSchema,
    // An empty address is refused as well, because navigating to it would just open the current
    // page again.
    read({ authorizeUrl }) {
      if (authorizeUrl) return authorizeUrl;
      throw invalidReply('authorize_url missing');
    },
  });

/**
 * Expects `code` and `state` as they arrived in the callback URL. The `return_path` in the result
 * is passed on as received, so the caller must check it before navigating.
 */
export const completeConnect = (provider: ConnectorProvider, code: string, state: string) =>
  apiCall('POST', '/connectors:complete', {
    body: messageBody(CompleteConnectRequestSchema, { provider: valueOf(provider), code, state }),
    reply: CompleteConnectResponseSchema,
    read: (reply) => ({ connector: readConnector(reply), return_path: reply.returnPath }),
  });

/**
 * Declares no reply schema, so the caller gets no updated connector and has to build the
 * disconnected record itself.
 */
export const disconnectConnector = (provider: ConnectorProvider) =>
  apiCall('POST', '/connectors:disconnect', {
    body: messageBody(DisconnectRequestSchema, { provider: valueOf(provider) }),
  });

export const setConnectorCustomApp = (
  provider: ConnectorProvider,
  appId: string,
  appSecret: string,
) =>
  apiCall('POST', '/connectors:setCustomApp', {
    body: messageBody(SetCustomAppRequestSchema, {
      provider: valueOf(provider),
      appId,
      appSecret,
    }),
    reply: SetCustomAppResponseSchema,
    read: readConnector,
  });

/**
 * Returns the connector as it is after the change, so the caller can put it straight into the list
 * without loading everything again.
 */
export const clearConnectorCustomApp = (provider: ConnectorProvider) =>
  apiCall('POST', '/connectors:clearCustomApp', {
    body: messageBody(ClearCustomAppRequestSchema, { provider: valueOf(provider) }),
    reply: ClearCustomAppResponseSchema,
    read: readConnector,
  });
