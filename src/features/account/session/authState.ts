import type { UserOnboardingRecord } from '../user/userOnboarding.ts';
import type { Loading } from '#base/loading.ts';
import type { User } from '../user/user.ts';

/**
 * `loading` also tells of every action that signs in or changes the account. Their failures reach the caller and are not
 * kept here: such a failure carries the request, with the password in it.
 */
export interface AuthState extends Loading {
  /** The signed-in account, once it is loaded. */
  user: User | null;
  authed: boolean;
  /** An earlier session waits to be taken up again. */
  bootstrapping: boolean;
  /** Why the service did not take the earlier session up again. */
  refusal?: string;
  /** The session has ended, and the page is about to load anew for the sign-in: nothing is typed into it any more. */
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

/** How the actions of the session store read and change it. */
export interface AuthStoreHandle {
  set(change: Partial<AuthState> | ((state: AuthState) => Partial<AuthState>)): void;
  get(): AuthState;
}
