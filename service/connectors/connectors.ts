/*
 * Serves the calls with which a user connects Feishu, and the page that asks for their consent.
 * Starting issues a ticket that travels through the page as the state; the page adds a code, and
 * completing takes both before the connection is stored. Both ticket collections belong to one
 * controller instance, so these steps must reach the same instance. Disconnecting and changing or
 * clearing the app all go through the same function, which leaves the user not connected.
 */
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
import type { Controller } from '../controller.ts';
import { HttpError } from '../core/httpError.ts';
import { read, reply } from '../core/messages.ts';
import type { ApiRequest } from '../core/routeTypes.ts';
import { Tickets } from '../core/tickets.ts';
import { accountsOf } from '../signin/accounts.ts';
import { connect, connectorOf, disconnect } from './feishu.ts';

/** Path of a page that stands in for Feishu's consent page. */
const consentAddress = '/consent/feishu';

/**
 * Both links of the consent page lead here, with the state and either a code or an error.
 */
const returnAddress = '/connectors/feishu/callback';

/** Returns a page that asks for consent, as Feishu would, and links back with the user's decision. */
function consentPage(consentQuery: URLSearchParams, code: string) {
  // A missing parameter is null, which would otherwise end up in the links as the text "null".
  const state = consentQuery.get('state') ?? '';
  // With the code abc and the state xyz, the query becomes code=abc&amp;state=xyz. URLSearchParams
  // encodes quotes and ampersands within values, so the only ampersands left to escape are the
  // separators.
  const back = (answer: Record<string, string>) =>
    `${returnAddress}?${new URLSearchParams({ ...answer, state })}`.replaceAll('&', '&amp;');
  return `<!doctype html>
<html lang="en">
  <meta charset="utf-8" />
  <meta name="viewport" content="width=device-width" />
  <title>Feishu (stand-in)</title>
  <style>
    :root { color-scheme: light dark; font: 16px/1.6 system-ui, sans-serif; }
    body { display: grid; place-content: center; min-height: 90vh; margin: 0 24px; }
    main { max-width: 26rem; }
    h1 { font-size: 1.4rem; line-height: 1.3; }
    nav { display: flex; gap: 12px; margin-top: 24px; }
    a { padding: 8px 18px; border: 1px solid; border-radius: 8px; color: inherit; text-decoration: none; }
    a:first-child { border-color: #2456d6; background: #2456d6; color: #fff; }
  </style>
  <main>
    <h1>May Vorlane act for you in Feishu?</h1>
    <p>This page stands in for Feishu on your machine. Vorlane would see your group chats, and could send messages, write documents and change your calendar.</p>
    <nav>
      <a href="${back({ code })}">Allow</a>
      <a href="${back({ error: 'access_denied' })}">Cancel</a>
    </nav>
  </main>
</html>
`;
}

/** Handles requests for connections between the user's account and other services. */
export const connectors: Controller = ({ state }) => {
  /** Users who have started a connection, with the path to which they return afterwards. */
  const begun = new Tickets<{ uid: number; returnPath: string }>(600);
  /** Codes that the consent page issues to users who agree. */
  const consents = new Tickets<true>(600);

  // The list has one entry even for a user who has never connected, because connectorOf then
  // returns a default.
  const list = ({ uid }: ApiRequest) =>
    reply(ListConnectorsResponseSchema, { connectors: [connectorOf(state, uid)] });

  function start(call: ApiRequest) {
    const { provider, returnPath } = read(StartConnectRequestSchema, call);
    if (provider !== ConnectorProvider.FEISHU) {
      throw new HttpError(400, 'CONNECTOR_UNAVAILABLE', 'There is no such service');
    }
    // The return path stays with the ticket, so completing reads it from there and not from the
    // request that comes back.
    const ticket = begun.issue({ uid: call.uid, returnPath });
    // The host comes from the request, so the page opens under the host and port that the client
    // used.
    const authorizeUrl = `http://${call.headers.host}${consentAddress}?state=${ticket}`;
    return reply(StartConnectResponseSchema, { authorizeUrl });
  }

  /**
   * Completes a connection only for the user who has started it. Otherwise an attacker's link could connect the user to
   * the attacker's account.
   */
  function complete(call: ApiRequest) {
    const request = read(CompleteConnectRequestSchema, call);
    // The ticket is taken before its user is compared, so a refused attempt spends it as well.
    const start = begun.take(request.state);
    // An unknown state leaves the left side undefined, which equals no user id. The code is only
    // taken once the user matches.
    if (start?.uid !== call.uid || !consents.take(request.code)) {
      throw new HttpError(
        403,
        'CONNECTOR_STATE_INVALID',
        'You have not started this connection, or it has expired',
      );
    }
    // The consent page passes on no account name, so the connection shows the user's own username.
    const { username } = accountsOf(state).get(call.uid)!;
    const connector = connect(state, call.uid, username);
    const { returnPath } = start;
    return reply(CompleteConnectResponseSchema, { connector, returnPath });
  }

  // Without a third argument, disconnect keeps the user's custom app, so they can connect with it
  // again.
  function end({ uid }: ApiRequest) {
    disconnect(state, uid);
    return { body: {} };
  }

  /** The secret is not stored, because this service never contacts Feishu. */
  function setCustomApp(call: ApiRequest) {
    const { appId, appSecret } = read(SetCustomAppRequestSchema, call);
    // The id needs at least one word character after the prefix, up to its end: cli_mine passes,
    // while cli_ and cli_a-b are refused. The secret only has to be non-empty.
    if (!/^cli_\w+$/.test(appId) || !appSecret) {
      throw new HttpError(400, 'VALIDATION_FAILED', 'Feishu knows no such app');
    }
    const customApp = create(CustomAppSchema, { appId, configuredAt: timestampNow() });
    // Storing the app and ending the connection is one write, so the new app is never shown as
    // connected.
    const connector = disconnect(state, call.uid, { customApp });
    return reply(SetCustomAppResponseSchema, { connector });
  }

  // The empty object matters: it leaves customApp undefined and so removes the app, whereas
  // omitting the argument would keep it.
  const clearCustomApp = ({ uid }: ApiRequest) =>
    reply(ClearCustomAppResponseSchema, { connector: disconnect(state, uid, {}) });

  // Calls marked 'user' are refused for guests, so the handlers can rely on a real user id. The
  // page issues a new code each time it is opened, before the user decides; Cancel just doesn't
  // pass it on.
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
