import { apiClient } from '#transport/http/clients.ts';
import { getRefreshToken } from '#transport/http/tokens.ts';

/** Ends the session at the service. Never fails: the session on this device ends anyway. */
export async function logout(): Promise<void> {
  const refreshToken = getRefreshToken();
  if (!refreshToken) return;
  await apiClient.post('/auth/logout', { refresh_token: refreshToken }).catch(() => {});
}
