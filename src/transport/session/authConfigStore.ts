import '#unbuilt.ts';
import { create } from 'zustand';
import { apiClient } from '#transport/http/clients.ts';
import { singleFlight } from '#transport/http/singleFlight.ts';

export interface AuthConfig {
  edition: string;
}

interface AuthConfigStore {
  config: AuthConfig | null;
  /** Also after a load that failed, so that nobody waits for ever. */
  loaded: boolean;
  load(): Promise<void>;
}

/** What the service offers for signing in. */
export const useAuthConfigStore = create<AuthConfigStore>()((set, get) => ({
  config: null,
  loaded: false,
  load: singleFlight(async () => {
    if (get().config) return;
    const answer = await apiClient.get<AuthConfig>('/auth/config').catch(() => undefined);
    set({ config: answer?.data ?? null, loaded: true });
  }),
}));

export const isEnterpriseEdition = (config: AuthConfig | null): boolean =>
  config?.edition === 'enterprise';
