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

/** A connection of the user's account to another service, in which the assistant may work. */
export interface Connector {
  provider: ConnectorProvider;
  /** The user may connect it. */
  available: boolean;
  status: WordOf<typeof ConnectionStatus>;
  account_name: string;
  organization_name: string;
  /** What the assistant may do there. */
  granted_scopes: string[];
  connected_at?: string;
  /** The connection ends then, unless the user agrees anew. */
  reauthorize_by?: string;
  /** The user's own app at the provider, in place of ours. */
  custom_app?: { app_id: string; configured_at?: string };
  custom_app_allowed: boolean;
}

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

function readConnector({ connector }: { connector?: ConnectorMessage }): Connector {
  const known = mapConnector(connector);
  if (known) return known;
  throw invalidReply('connector missing');
}

const valueOf = (provider: ConnectorProvider) => enumValue(ProviderEnum, provider);

/** Without those that this client does not know. */
export const listConnectors = () =>
  apiCall('GET', '/connectors', {
    reply: ListConnectorsResponseSchema,
    mayBeEmpty: true,
    read: ({ connectors }) => connectors.flatMap((each) => mapConnector(each) ?? []),
  });

/** Gives the address at which the user agrees. */
export const startConnect = (provider: ConnectorProvider, returnPath: string) =>
  apiCall('POST', '/connectors:start', {
    body: messageBody(StartConnectRequestSchema, { provider: valueOf(provider), returnPath }),
    reply: StartConnectResponseSchema,
    read({ authorizeUrl }) {
      if (authorizeUrl) return authorizeUrl;
      throw invalidReply('authorize_url missing');
    },
  });

export const completeConnect = (provider: ConnectorProvider, code: string, state: string) =>
  apiCall('POST', '/connectors:complete', {
    body: messageBody(CompleteConnectRequestSchema, { provider: valueOf(provider), code, state }),
    reply: CompleteConnectResponseSchema,
    read: (reply) => ({ connector: readConnector(reply), return_path: reply.returnPath }),
  });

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

export const clearConnectorCustomApp = (provider: ConnectorProvider) =>
  apiCall('POST', '/connectors:clearCustomApp', {
    body: messageBody(ClearCustomAppRequestSchema, { provider: valueOf(provider) }),
    reply: ClearCustomAppResponseSchema,
    read: readConnector,
  });
