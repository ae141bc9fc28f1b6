import { create } from 'zustand';
import { type Loading, loadInto } from '#base/loading.ts';
import { retry } from '#base/retry.ts';
import { singleFlight } from '#base/singleFlight.ts';
import { requestAuthConfig } from '#features/account/requestAuthConfig.ts';
import { retryDelayAfter } from '#transport/calls/retryRunner.ts';
import type { AuthConfig } from './authConfig.ts';

interface AuthConfigState extends Loading {
  /** Undefined until the service has responded. */
  config?: AuthConfig;
  /** Requests the configuration if it has not been loaded yet. */
  load(): Promise<void>;
}

/** Stores the sign-in configuration. It is the same for all users, so it stays after a sign-out. */
export const useAuthConfigStore = create<AuthConfigState>()((set, get) => ({
  loading: false,
  load: singleFlight(async () => {
    if (get().config) return;
    await loadInto(set, async () => ({ config: await retry(requestAuthConfig, retryDelayAfter) }));
  }),
}));

export const isEnterpriseEdition = (config: AuthConfig | undefined): boolean =>
  config?.edition === 'enterprise';
