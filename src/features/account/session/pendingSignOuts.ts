import { isRecord } from '#base/isRecord.ts';
import { storedRecord } from '#base/stored.ts';
import { withCrossTabLock } from '#base/withCrossTabLock.ts';
import { bareClient } from '#transport/calls/clients.ts';
import { ignoreNotFound, isForbiddenError } from '#transport/failures/errors.ts';
import { isRefused, exchangeRefreshToken } from '#transport/session/refresh.ts';
import { getAccessToken, getRefreshToken } from '#transport/session/tokens.ts';

/** Sign-out on this device that the service has not confirmed yet. */
interface PendingSignOut {
  refreshToken: string;
  /**
   * URL paths of resources that the service must delete with the session, such as the push registration of this device.
   */
  deletions: string[];
  /** Time of the first request for this sign-out, in milliseconds since the epoch. */
  saidAt?: number;
}

const isPendingSignOut = (value: unknown): value is PendingSignOut =>
  isRecord(value) && typeof value.refreshToken === 'string' && Array.isArray(value.deletions);

const pendingSignOuts = storedRecord('vorlane.farewells', (stored) =>
  Array.isArray(stored) ? stored.filter(isPendingSignOut) : [],
);

function changePendingSignOuts(change: (signOuts: PendingSignOut[]) => PendingSignOut[]): void {
  const signOuts = change(pendingSignOuts.read());
  if (signOuts.length > 0) pendingSignOuts.write(signOuts);
  else pendingSignOuts.remove();
}

const removeSignOut = (endedToken: string): void =>
  changePendingSignOuts((signOuts) =>
    signOuts.filter(({ refreshToken }) => refreshToken !== endedToken),
  );

const replaceSignOut = (former: PendingSignOut, next: PendingSignOut): void =>
  changePendingSignOuts((signOuts) =>
    signOuts.map((each) => (each.refreshToken === former.refreshToken ? next : each)),
  );

type FindPath = () => Promise<string | undefined>;
const pathFinders = new Set<FindPath>();

/**
 * Registers a function that returns the URL path of a resource. The service deletes this resource when the user signs
 * out on this device.
 */
export const deleteAtSignOut = (find: FindPath): void => void pathFinders.add(find);

/** Cancels the deletion of a resource that the user needs again after a new sign-in. */
export const cancelDeletionAtSignOut = (path: string): void =>
  changePendingSignOuts((signOuts) =>
    signOuts.map((signOut) => ({
      ...signOut,
      deletions: signOut.deletions.filter((each) => each !== path),
    })),
  );

/** Ignores 403 and 404, so that the session ends even if a resource can't be deleted. */
function ignoreUndeletable(failure: unknown): void {
  if (!isForbiddenError(failure)) ignoreNotFound(failure);
}

/** With `keepalive`, the browser completes the request even if the page reloads. */
const settingsFor = (accessToken?: string) => ({
  keepalive: true,
  headers: accessToken ? { Authorization: `Bearer ${accessToken}` } : undefined,
});

async function deleteResources(paths: readonly string[], accessToken?: string): Promise<void> {
  for (const path of paths)
    await bareClient.delete(path, settingsFor(accessToken)).catch(ignoreUndeletable);
}

async function endSession(refreshToken: string, accessToken?: string): Promise<void> {
  const body = { refresh_token: refreshToken };
  await bareClient.post('/auth/logout', body, settingsFor(accessToken));
  removeSignOut(refreshToken);
}

interface ServiceSignOut {
  /** Settles when all registered resources are deleted, or when deleting them has failed. */
  deleted: Promise<unknown>;
  ended: Promise<void>;
}

/** Ends the session at the service. If a request fails, it is repeated later. */
export function signOutAtService(): ServiceSignOut {
  const refreshToken = getRefreshToken();
  if (!refreshToken) return { deleted: Promise.resolve(), ended: Promise.resolve() };
  const accessToken = getAccessToken();
  const signOut: PendingSignOut = { refreshToken, deletions: [], saidAt: Date.now() };
  changePendingSignOuts((signOuts) => [...signOuts, signOut]);
  const foundPaths = [...pathFinders].map((find) => find());
  // Delete the resources first, because these requests need the session.
  const deleted = Promise.all(foundPaths).then((paths) => {
    const deletions = paths.filter((path) => path !== undefined);
    if (deletions.length === 0) return undefined;
    // Store the paths first, so that a later retry can delete the resources if this page is closed.
    replaceSignOut(signOut, { ...signOut, deletions });
    return deleteResources(deletions, accessToken);
  });
  const ended = deleted.then(() => endSession(refreshToken, accessToken)).catch(() => {});
  return { deleted: deleted.catch(() => {}), ended };
}

/** After this time, a request without a response counts as lost. */
const longestAnswerMs = 10_000;

/** If the service refuses the token, the session has already ended, so the sign-out is removed from the list. */
const removeIfRefused = (refreshToken: string) => (failure: unknown) => {
  if (isRefused(failure)) removeSignOut(refreshToken);
  throw failure;
};

async function retrySignOut(signOut: PendingSignOut): Promise<void> {
  const { refreshToken, deletions } = signOut;
  const tokens = await exchangeRefreshToken(() => refreshToken).catch(
    removeIfRefused(refreshToken),
  );
  const renewed = { refreshToken: tokens.refresh_token, deletions };
  // Store the new refresh token before the next requests, because a retry after their failure needs it.
  replaceSignOut(signOut, renewed);
  await deleteResources(deletions, tokens.access_token)
    .then(() => endSession(renewed.refreshToken, tokens.access_token))
    .catch(removeIfRefused(renewed.refreshToken));
}

/** Repeats the sign-outs that the service has not confirmed in time. */
export const retryServiceSignOuts = async (): Promise<void> => {
  if (pendingSignOuts.read().length === 0) return;
  await withCrossTabLock('farewells', async () => {
    const isOverdue = ({ saidAt = 0 }: PendingSignOut) => Date.now() - saidAt > longestAnswerMs;
    for (const signOut of pendingSignOuts.read().filter(isOverdue))
      await retrySignOut(signOut).catch(() => {});
  });
};
