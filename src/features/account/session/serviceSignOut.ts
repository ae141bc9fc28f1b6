import { isRecord } from '#base/isRecord.ts';
import { storedRecord } from '#base/stored.ts';
import { withCrossTabLock } from '#base/withCrossTabLock.ts';
import { bareClient } from '#transport/calls/clients.ts';
import { ignoreNotFound, isForbiddenError } from '#transport/failures/errors.ts';
import { isRefused, exchangeRefreshToken } from '#transport/session/refresh.ts';
import type { TokenSet } from '#transport/session/tokenSet.ts';
import { getAccessToken, getRefreshToken } from '#transport/session/tokens.ts';

/** What the service has still to hear of somebody who has signed out on this device. */
interface Farewell {
  refreshToken: string;
  /** The addresses of what goes with them. */
  deletions: string[];
  /** When a page has said it, which may have gone before the answer. */
  saidAt?: number;
}

const isFarewell = (value: unknown): value is Farewell =>
  isRecord(value) && typeof value.refreshToken === 'string' && Array.isArray(value.deletions);

const unheard = storedRecord('vorlane.farewells', (stored) =>
  Array.isArray(stored) ? stored.filter(isFarewell) : [],
);

function change(next: (farewells: Farewell[]) => Farewell[]): void {
  const farewells = next(unheard.read());
  if (farewells.length > 0) unheard.write(farewells);
  else unheard.remove();
}

const forget = (heard: string): void =>
  change((farewells) => farewells.filter(({ refreshToken }) => refreshToken !== heard));

const replace = (before: Farewell, next: Farewell): void =>
  change((farewells) =>
    farewells.map((each) => (each.refreshToken === before.refreshToken ? next : each)),
  );

type FindAddress = () => Promise<string | undefined>;
const owned = new Set<FindAddress>();

/** Names the address of what the service deletes when its user signs out on this device. */
export const deleteAtSignOut = (find: FindAddress): void => void owned.add(find);

/** The user is back, and needs it again. */
export const keepAfterAll = (address: string): void =>
  change((farewells) =>
    farewells.map((farewell) => ({
      ...farewell,
      deletions: farewell.deletions.filter((each) => each !== address),
    })),
  );

/** What the service will never delete for this user keeps no session open. */
function ignoreFinal(failure: unknown): void {
  if (!isForbiddenError(failure)) ignoreNotFound(failure);
}

/** It arrives also when its page starts anew meanwhile. */
const settingsFor = (accessToken?: string) => ({
  keepalive: true,
  headers: accessToken ? { Authorization: `Bearer ${accessToken}` } : undefined,
});

async function deleteAll({ deletions }: Farewell, accessToken?: string): Promise<void> {
  for (const address of deletions)
    await bareClient.delete(address, settingsFor(accessToken)).catch(ignoreFinal);
}

async function endSession({ refreshToken }: Farewell, accessToken?: string): Promise<void> {
  const body = { refresh_token: refreshToken };
  await bareClient.post('/auth/logout', body, settingsFor(accessToken));
  forget(refreshToken);
}

/** Ends a session that no window has any more. What fails is said again later. */
export async function endLeftSession(tokens: TokenSet): Promise<void> {
  const farewell = { refreshToken: tokens.refresh_token, deletions: [], saidAt: Date.now() };
  change((farewells) => [...farewells, farewell]);
  await endSession(farewell, tokens.access_token).catch(() => {});
}

interface ServiceSignOut {
  /** Settles when nothing of what goes with the user is left, or cannot be reached. */
  deleted: Promise<unknown>;
  ended: Promise<void>;
}

/** Ends the session at the service. What fails is said again later. */
export function signOutAtService(): ServiceSignOut {
  const refreshToken = getRefreshToken();
  if (!refreshToken) return { deleted: Promise.resolve(), ended: Promise.resolve() };
  const accessToken = getAccessToken();
  let farewell: Farewell = { refreshToken, deletions: [], saidAt: Date.now() };
  change((farewells) => [...farewells, farewell]);
  const finding = [...owned].map((find) => find());
  // Without the session nobody could delete anything.
  const deleted = Promise.all(finding).then((addresses) => {
    const deletions = addresses.filter((address) => address !== undefined);
    if (deletions.length === 0) return undefined;
    replace(farewell, (farewell = { ...farewell, deletions }));
    return deleteAll(farewell, accessToken);
  });
  const ended = deleted.then(() => endSession(farewell, accessToken)).catch(() => {});
  return { deleted: deleted.catch(() => {}), ended };
}

/** In milliseconds. What has not been answered by then never will be. */
const longestAnswer = 10_000;

/** Fails for good where the session has ended in another way. */
const forgetRefused = (refreshToken: string) => (failure: unknown) => {
  if (isRefused(failure)) forget(refreshToken);
  throw failure;
};

async function repeat(farewell: Farewell): Promise<void> {
  const { refreshToken, deletions } = farewell;
  const tokens = await exchangeRefreshToken(refreshToken).catch(forgetRefused(refreshToken));
  const renewed = { refreshToken: tokens.refresh_token, deletions };
  replace(farewell, renewed);
  await deleteAll(renewed, tokens.access_token)
    .then(() => endSession(renewed, tokens.access_token))
    .catch(forgetRefused(renewed.refreshToken));
}

/** Says again what the service has missed. */
export const retryServiceSignOuts = async (): Promise<void> => {
  if (unheard.read().length === 0) return;
  await withCrossTabLock('farewells', async () => {
    const isMissed = ({ saidAt = 0 }: Farewell) => Date.now() - saidAt > longestAnswer;
    for (const farewell of unheard.read().filter(isMissed)) await repeat(farewell).catch(() => {});
  });
};
