import { create } from 'zustand';
import { type Loading, loadInto } from '#base/loading.ts';
import { retry } from '#base/retry.ts';
import { singleFlight } from '#base/singleFlight.ts';
import { requestAuthConfig } from '#features/account/requestAuthConfig.ts';
import { retryDelayAfter } from '#transport/calls/retryRunner.ts';
import type { AuthConfig } from './authConfig.ts';

interface AuthConfigState extends Loading {
  /** Absent until the service has told. */
  config?: AuthConfig;
  /** Asks unless it is known. */
  load(): Promise<void>;
}

/** The sign-in configuration, which belongs to the service and not to a user. */
export const useAuthConfigStore = create<AuthConfigState>()((set, get) => ({
  loading: false,
  load: singleFlight(async () => {
    if (get().config) return;
    await loadInto(set, async () => ({ config: await retry(requestAuthConfig, retryDelayAfter) }));
  }),
}));

export const isEnterpriseEdition = (config: AuthConfig | undefined): boolean =>
  config?.edition === 'enterprise';
