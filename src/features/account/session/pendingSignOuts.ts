import { isRecord } from '#base/isRecord.ts';
import { storedRecord } from '#base/stored.ts';
import { withCrossTabLock } from '#base/withCrossTabLock.ts';
import { bareClient } from '#transport/calls/clients.ts';
import { ignoreNotFound, isForbiddenError } from '#transport/failures/errors.ts';
import { isRefused, exchangeRefreshToken } from '#transport/session/refresh.ts';
import type { TokenSet } from '#transport/session/tokenSet.ts';
import { getAccessToken, getRefreshToken } from '#transport/session/tokens.ts';

/** What the service has still to hear of somebody who has signed out on this device. */
interface PendingSignOut {
  refreshToken: string;
  /** The addresses of what goes with them. */
  deletions: string[];
  /** When a page has said it, which may have gone before the answer. */
  saidAt?: number;
}

const isPendingSignOut = (value: unknown): value is PendingSignOut =>
  isRecord(value) && typeof value.refreshToken === 'string' && Array.isArray(value.deletions);

const pendingSignOuts = storedRecord('vorlane.farewells', (stored) =>
  Array.isArray(stored) ? stored.filter(isPendingSignOut) : [],
);

function change(next: (signOuts: PendingSignOut[]) => PendingSignOut[]): void {
  const signOuts = next(pendingSignOuts.read());
  if (signOuts.length > 0) pendingSignOuts.write(signOuts);
  else pendingSignOuts.remove();
}

const forget = (heard: string): void =>
  change((signOuts) => signOuts.filter(({ refreshToken }) => refreshToken !== heard));

const replace = (before: PendingSignOut, next: PendingSignOut): void =>
  change((signOuts) =>
    signOuts.map((each) => (each.refreshToken === before.refreshToken ? next : each)),
  );

type FindAddress = () => Promise<string | undefined>;
const owned = new Set<FindAddress>();

/** Names the address of what the service deletes when its user signs out on this device. */
export const deleteAtSignOut = (find: FindAddress): void => void owned.add(find);

/** The user is back, and needs it again. */
export const keepAfterAll = (address: string): void =>
  change((signOuts) =>
    signOuts.map((signOut) => ({
      ...signOut,
      deletions: signOut.deletions.filter((each) => each !== address),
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

async function deleteAll({ deletions }: PendingSignOut, accessToken?: string): Promise<void> {
  for (const address of deletions)
    await bareClient.delete(address, settingsFor(accessToken)).catch(ignoreFinal);
}

async function endSession({ refreshToken }: PendingSignOut, accessToken?: string): Promise<void> {
  const body = { refresh_token: refreshToken };
  await bareClient.post('/auth/logout', body, settingsFor(accessToken));
  forget(refreshToken);
}

/** Ends a session that no window has any more. What fails is said again later. */
export async function endLeftSession(tokens: TokenSet): Promise<void> {
  const signOut = { refreshToken: tokens.refresh_token, deletions: [], saidAt: Date.now() };
  change((signOuts) => [...signOuts, signOut]);
  await endSession(signOut, tokens.access_token).catch(() => {});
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
  let signOut: PendingSignOut = { refreshToken, deletions: [], saidAt: Date.now() };
  change((signOuts) => [...signOuts, signOut]);
  const finding = [...owned].map((find) => find());
  // Without the session nobody could delete anything.
  const deleted = Promise.all(finding).then((addresses) => {
    const deletions = addresses.filter((address) => address !== undefined);
    if (deletions.length === 0) return undefined;
    replace(signOut, (signOut = { ...signOut, deletions }));
    return deleteAll(signOut, accessToken);
  });
  const ended = deleted.then(() => endSession(signOut, accessToken)).catch(() => {});
  return { deleted: deleted.catch(() => {}), ended };
}

/** What has not been answered by then never will be. */
const longestAnswerMs = 10_000;

/** Fails for good where the session has ended in another way. */
const forgetRefused = (refreshToken: string) => (failure: unknown) => {
  if (isRefused(failure)) forget(refreshToken);
  throw failure;
};

async function repeat(signOut: PendingSignOut): Promise<void> {
  const { refreshToken, deletions } = signOut;
  const tokens = await exchangeRefreshToken(refreshToken).catch(forgetRefused(refreshToken));
  const renewed = { refreshToken: tokens.refresh_token, deletions };
  replace(signOut, renewed);
  await deleteAll(renewed, tokens.access_token)
    .then(() => endSession(renewed, tokens.access_token))
    .catch(forgetRefused(renewed.refreshToken));
}

/** Says again what the service has missed. */
export const retryServiceSignOuts = async (): Promise<void> => {
  if (pendingSignOuts.read().length === 0) return;
  await withCrossTabLock('farewells', async () => {
    const isMissed = ({ saidAt = 0 }: PendingSignOut) => Date.now() - saidAt > longestAnswerMs;
    for (const signOut of pendingSignOuts.read().filter(isMissed))
      await repeat(signOut).catch(() => {});
  });
};
