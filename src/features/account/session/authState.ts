import type { UserOnboardingRecord } from '#features/onboarding/userOnboarding.ts';
import type { User } from './user.ts';

export interface AuthState {
  /** The signed-in account, once it is loaded. */
  user: User | null;
  /** An action that signs in or changes the account is running. */
  loading: boolean;
  /** For the user: why the last of these actions failed. */
  error: string | null;
  authed: boolean;
  /** An earlier session waits to be taken up again. */
  bootstrapping: boolean;
  /** The service did not take the earlier session up again. */
  expired: boolean;
  onboarding: UserOnboardingRecord | null;
  onboardingLoading: boolean;
}

export const signedOut: AuthState = {
  user: null,
  loading: false,
  error: null,
  authed: false,
  bootstrapping: false,
  expired: false,
  onboarding: null,
  onboardingLoading: false,
};

/** How the actions of the session store read and change it. */
export interface AuthAccess {
  set(change: Partial<AuthState> | ((state: AuthState) => Partial<AuthState>)): void;
  get(): AuthState;
}
