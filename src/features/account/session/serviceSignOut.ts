import { isRecord } from '#base/isRecord.ts';
import { storedRecord } from '#base/stored.ts';
import { withCrossTabLock } from '#base/withCrossTabLock.ts';
import { bareClient } from '#transport/calls/clients.ts';
import { ignoreNotFound, isForbiddenError } from '#transport/failures/errors.ts';
import { isRefused, exchangeRefreshToken } from '#transport/session/refresh.ts';
import { getAccessToken, getRefreshToken } from '#transport/session/tokens.ts';

/** What the service has still to hear of somebody who has signed out on this device. */
interface Farewell {
  refreshToken: string;
  /** The addresses of what goes with them. */
  deletions: string[];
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

const owned = new Set<() => string | undefined>();

/** Names the address of what the service deletes when its user signs out on this device. */
export const deleteAtSignOut = (find: () => string | undefined): void => void owned.add(find);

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

/** What is to be deleted goes first: without the session nobody could do it. */
async function say({ refreshToken, deletions }: Farewell, accessToken?: string): Promise<void> {
  const headers = accessToken ? { Authorization: `Bearer ${accessToken}` } : undefined;
  for (const address of deletions) await bareClient.delete(address, { headers }).catch(ignoreFinal);
  await bareClient.post('/auth/logout', { refresh_token: refreshToken }, { headers });
  forget(refreshToken);
}

/** Ends the session at the service. What fails is said again later. */
export async function signOutAtService(): Promise<void> {
  const refreshToken = getRefreshToken();
  if (!refreshToken) return;
  const farewell = { refreshToken, deletions: [...owned].flatMap((find) => find() ?? []) };
  change((farewells) => [...farewells, farewell]);
  await say(farewell, getAccessToken()).catch(() => {});
}

async function repeat(farewell: Farewell): Promise<void> {
  const { refreshToken, deletions } = farewell;
  if (deletions.length === 0) return say(farewell);
  const { access_token, refresh_token } = await exchangeRefreshToken(refreshToken);
  const renewed = { refreshToken: refresh_token, deletions };
  change((farewells) =>
    farewells.map((each) => (each.refreshToken === refreshToken ? renewed : each)),
  );
  await say(renewed, access_token);
}

/** Says again what the service has missed. */
export const retryServiceSignOuts = async (): Promise<void> => {
  if (unheard.read().length === 0) return;
  await withCrossTabLock('farewells', async () => {
    for (const farewell of unheard.read())
      await repeat(farewell).catch((failure: unknown) => {
        // The session has ended in another way.
        if (isRefused(failure)) forget(farewell.refreshToken);
      });
  });
};
