import type { Loading } from '#base/loading.ts';
import type { User } from '../user/user.ts';
import type { UserOnboardingRecord } from '../user/userOnboarding.ts';

/** State of the session. `error` never holds the error of a sign-in, because that error contains the password. */
export interface AuthState extends Loading {
  /** Null until the account has been loaded. */
  user: User | null;
  authed: boolean;
  /** Set while the session of an earlier visit is being restored. */
  bootstrapping: boolean;
  /** Reason for which the service refused to restore the earlier session. */
  refusal?: string;
  /** Set after the end of a session until the page reloads. With `onceOnline`, the reload waits for the network. */
  leaving?: 'now' | 'onceOnline';
  onboarding: UserOnboardingRecord | null;
  onboardingLoading: boolean;
}

export const signedOut: AuthState = {
  user: null,
  loading: false,
  error: undefined,
  authed: false,
  bootstrapping: false,
  refusal: undefined,
  leaving: undefined,
  onboarding: null,
  onboardingLoading: false,
};

/** Access to the session store for the files that define its actions. */
export interface AuthStoreHandle {
  set(change: Partial<AuthState> | ((state: AuthState) => Partial<AuthState>)): void;
  get(): AuthState;
}
