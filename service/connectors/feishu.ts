/*
 * Keeps one Feishu connection for each user, stored under the user's id as both owner and key, so
 * a new write takes the place of the previous one. Until something is stored, readers get a
 * default that isn't connected, and the other functions build on that same lookup.
 */
import { timestampNow } from '@bufbuild/protobuf/wkt';
import { create } from '#schema/runtime.ts';
import {
  ConnectionStatus,
  type Connector,
  ConnectorProvider,
  ConnectorSchema,
} from '#schema/vorlane/connector/v1/connector_pb.ts';
import { Collection } from '../core/collection.ts';
import { inDays } from '../core/days.ts';
import { HttpError } from '../core/httpError.ts';
import type { State } from '../core/state.ts';

const grantedScopes = [
  'offline_access',
  'im:message.send_as_user',
  'im:chat:readonly',
  'docx:document',
  'docx:document.block:convert',
  'calendar:calendar',
];

const collectionIn = (state: State) => new Collection(state, 'connector', ConnectorSchema);

/** Returns the state of the user's connection to Feishu. */
export const connectorOf = (state: State, uid: number): Connector =>
  collectionIn(state).find(uid, uid) ??
  create(ConnectorSchema, {
    provider: ConnectorProvider.FEISHU,
    available: true,
    status: ConnectionStatus.NOT_CONNECTED,
    customAppAllowed: true,
  });

/**
 * The spread comes first, so a custom app set earlier survives while the status and account
 * details are overwritten.
 */
export const connect = (state: State, uid: number, accountName: string) =>
  collectionIn(state).put(uid, uid, {
    ...connectorOf(state, uid),
    status: ConnectionStatus.ACTIVE,
    accountName,
    organizationName: 'Tool library',
    grantedScopes,
    connectedAt: timestampNow(),
    reauthorizeBy: inDays(90),
  });

/**
 * Ends the connection. Also used when the user changes the app, because the user has consented only to the previous
 * app.
 */
export function disconnect(
  state: State,
  uid: number,
  { customApp }: Pick<Connector, 'customApp'> = connectorOf(state, uid),
) {
  // Only these fields carry over. The account name, scopes and dates are left out, so they vanish
  // with the connection. The app comes from the third argument, which defaults to the stored
  // connector.
  const { provider, available, customAppAllowed } = connectorOf(state, uid);
  const status = ConnectionStatus.NOT_CONNECTED;
  const fields = { provider, available, customAppAllowed, status, customApp };
  return collectionIn(state).put(uid, uid, create(ConnectorSchema, fields));
}

/**
 * Returns nothing if the user is connected and throws a 409 otherwise, so callers need no result
 * to check.
 */
export function expectConnected(state: State, uid: number) {
  if (connectorOf(state, uid).status === ConnectionStatus.ACTIVE) return;
  throw new HttpError(409, 'CONNECTOR_NOT_CONNECTED', 'Connect Feishu first');
}
