import '#unbuilt.ts';
import { apiClient } from '#transport/http/clients.ts';
import { refreshAccessToken } from '#transport/http/refresh.ts';
import { createSessionStore } from '#transport/http/sessionStore.ts';
import { hasAccessToken, hasRestorableSession } from '#transport/http/tokens.ts';

export interface User {
  id: number;
  username: string;
  avatar_url?: string;
  onboarding_status?: string;
}

interface AuthState {
  user: User | null;
  /** An action that signs in or changes the account is running. */
  loading: boolean;
  /** The last failure, in the user's words. */
  error: string | null;
  authed: boolean;
  /** A stored refresh token still waits to be exchanged. */
  bootstrapping: boolean;
}

/** Who is signed in. */
export const useAuthStore = createSessionStore(
  (): AuthState => ({
    user: null,
    loading: false,
    error: null,
    authed: hasAccessToken(),
    bootstrapping: hasRestorableSession(),
  }),
  (set, get) => ({
    async bootstrap(): Promise<void> {
      if (!get().bootstrapping) return;
      try {
        await refreshAccessToken();
        const { data } = await apiClient.get<{
          id: string;
          username: string;
          onboardingStatus: string;
        }>('/users/me');
        const onboarding_status = data.onboardingStatus.replace('USER_ONBOARDING_STATUS_', '');
        const user = {
          id: Number(data.id),
          username: data.username,
          onboarding_status: onboarding_status.toLowerCase(),
        };
        set({ user, authed: true, bootstrapping: false });
      } catch (failure) {
        set({ error: String(failure) });
      }
    },
    /** Never rejects. */
    loadOnboarding: (): Promise<void> => Promise.resolve(),
  }),
);
