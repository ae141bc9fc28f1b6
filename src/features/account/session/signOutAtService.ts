import { bareClient } from '#transport/calls/clients.ts';
import { getAccessToken, getRefreshToken } from '#transport/session/tokens.ts';

type FindPath = () => Promise<string | undefined>;
const pathFinders = new Set<FindPath>();

/**
 * Registers a function that returns the URL path of a resource. The service deletes this resource when the user signs
 * out on this device.
 */
export const deleteAtSignOut = (find: FindPath): void => void pathFinders.add(find);

/** Deletes the registered resources, and ends the session at the service. Failed requests are ignored. */
export async function signOutAtService(): Promise<void> {
  // Read the tokens before the first `await`, because the caller removes them from memory.
  const refreshToken = getRefreshToken();
  const accessToken = getAccessToken();
  if (!refreshToken) return;
  // With `keepalive`, the browser completes the requests even if the page reloads.
  const settings = {
    keepalive: true,
    headers: accessToken ? { Authorization: `Bearer ${accessToken}` } : undefined,
  };
  const deleteResource = async (find: FindPath) => {
    const path = await find();
    if (path) await bareClient.delete(path, settings);
  };
  // Delete the resources first, because these requests need the session.
  await Promise.allSettled([...pathFinders].map(deleteResource));
  await bareClient.post('/auth/logout', { refresh_token: refreshToken }, settings).catch(() => {});
}
