import { create } from 'zustand';
import { requestAuthConfig } from '#features/account/requestAuthConfig.ts';
import { singleFlight } from '#base/singleFlight.ts';
import type { AuthConfig } from './authConfig.ts';

interface AuthConfigState {
  config: AuthConfig | null;
  /** True after a failed load, too, so that nobody waits for ever. */
  loaded: boolean;
  load(): Promise<void>;
}

/** The sign-in configuration, which belongs to the service and not to a user. */
export const useAuthConfigStore = create<AuthConfigState>()((set, get) => ({
  config: null,
  loaded: false,
  load: singleFlight(async () => {
    if (get().config) return;
    const config = await requestAuthConfig().catch(() => null);
    set({ config, loaded: true });
  }),
}));

export const isEnterpriseEdition = (config: AuthConfig | null): boolean =>
  config?.edition === 'enterprise';
