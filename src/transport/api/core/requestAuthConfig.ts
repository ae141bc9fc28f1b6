import { apiClient } from '#transport/http/clients.ts';
import { type AuthConfig, readAuthConfig } from '#transport/session/authConfig.ts';
import { wechatClientOptions } from './oauth.ts';

/** Asks the service which ways in it offers. The sign-in page can show nothing before it knows. */
export async function requestAuthConfig(): Promise<AuthConfig> {
  const { data } = await apiClient.get('/auth/config', wechatClientOptions());
  return readAuthConfig(data);
}
