import { apiClient } from '#transport/calls/clients.ts';
import { getRefreshToken } from '#transport/session/tokens.ts';

/** Ends the session at the service. Never fails: the session on this device ends anyway. */
export async function logout(): Promise<void> {
  const refreshToken = getRefreshToken();
  if (!refreshToken) return;
  await apiClient.post('/auth/logout', { refresh_token: refreshToken }).catch(() => {});
}
