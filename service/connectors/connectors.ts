import { timestampNow } from '@bufbuild/protobuf/wkt';
import { create } from '#schema/runtime.ts';
import {
  ClearCustomAppResponseSchema,
  CompleteConnectRequestSchema,
  CompleteConnectResponseSchema,
  ConnectorProvider,
  CustomAppSchema,
  ListConnectorsResponseSchema,
  SetCustomAppRequestSchema,
  SetCustomAppResponseSchema,
  StartConnectRequestSchema,
  StartConnectResponseSchema,
} from '#schema/vorlane/connector/v1/connector_pb.ts';
import type { Asked } from '../ground/asked.ts';
import type { Family } from '../ground/calls.ts';
import { read, reply } from '../ground/messages.ts';
import { Refusal } from '../ground/refusal.ts';
import { Tickets } from '../ground/tickets.ts';
import { accountsOf } from '../signin/accounts.ts';
import { consentAddress, consentPage } from './consentPage.ts';
import { connect, connectorOf, disconnect } from './feishu.ts';

/** Connections of the user's account to other services. */
export const connectors: Family = ({ state }) => {
  /** Who set out to connect, and where they want to be afterwards. */
  const begun = new Tickets<{ uid: number; returnPath: string }>(600);
  /** What Feishu gives to whoever consents there. */
  const consents = new Tickets<true>(600);

  const list = ({ uid }: Asked) =>
    reply(ListConnectorsResponseSchema, { connectors: [connectorOf(state, uid)] });

  function start(asked: Asked) {
    const { provider, returnPath } = read(StartConnectRequestSchema, asked);
    if (provider !== ConnectorProvider.FEISHU) {
      throw new Refusal(400, 'CONNECTOR_UNAVAILABLE', 'There is no such service');
    }
    const ticket = begun.issue({ uid: asked.uid, returnPath });
    const authorizeUrl = `http://${asked.headers.host}${consentAddress}?state=${ticket}`;
    return reply(StartConnectResponseSchema, { authorizeUrl });
  }

  /** Only who set out may arrive: else a link could connect somebody to another person's account. */
  function complete(asked: Asked) {
    const request = read(CompleteConnectRequestSchema, asked);
    const start = begun.take(request.state);
    if (start?.uid !== asked.uid || !consents.take(request.code)) {
      throw new Refusal(403, 'CONNECTOR_STATE_INVALID', 'Nobody here has just set out to connect');
    }
    const { username } = accountsOf(state).get(asked.uid)!;
    const connector = connect(state, asked.uid, username);
    const { returnPath } = start;
    return reply(CompleteConnectResponseSchema, { connector, returnPath });
  }

  function end({ uid }: Asked) {
    disconnect(state, uid);
    return { body: {} };
  }

  /** The secret would be for Feishu alone, so it is not kept. */
  function setCustomApp(asked: Asked) {
    const { appId, appSecret } = read(SetCustomAppRequestSchema, asked);
    if (!/^cli_\w+$/.test(appId) || !appSecret) {
      throw new Refusal(400, 'VALIDATION_FAILED', 'Feishu knows no such app');
    }
    const customApp = create(CustomAppSchema, { appId, configuredAt: timestampNow() });
    const connector = disconnect(state, asked.uid, { customApp });
    return reply(SetCustomAppResponseSchema, { connector });
  }

  const clearCustomApp = ({ uid }: Asked) =>
    reply(ClearCustomAppResponseSchema, { connector: disconnect(state, uid, {}) });

  return {
    calls: [
      ['GET', '/connectors', 'user', list],
      ['POST', '/connectors:start', 'user', start],
      ['POST', '/connectors:complete', 'user', complete],
      ['POST', '/connectors:disconnect', 'user', end],
      ['POST', '/connectors:setCustomApp', 'user', setCustomApp],
      ['POST', '/connectors:clearCustomApp', 'user', clearCustomApp],
    ],
    pages: [[consentAddress, ({ query }) => consentPage(query, consents.issue(true))]],
  };
};
