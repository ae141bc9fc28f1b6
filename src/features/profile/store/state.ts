import type { Loading } from '#base/loading.ts';
import type { ProfileOnboarding } from '../persona/personaOnboarding.ts';
import type { Profile } from '../profile.ts';

/** How far a list has been read that comes page by page. */
export interface ListCursor {
  /** Of the next page; empty for the first. */
  token: string;
  hasMore: boolean;
}

export interface ProfileState extends Loading {
  profile?: Profile;
  /** Why the last change of a goal or a person failed. */
  goalActionError?: unknown;
  /** Goals whose state is just being changed. */
  updatingGoalIds: readonly string[];
  /** A goal or a person is being made, written, deleted or merged: one at a time. */
  savingResource: boolean;
  goalsCursor: ListCursor;
  relationsCursor: ListCursor;
  loadingMoreGoals: boolean;
  loadingMoreRelations: boolean;
  /** The questions whose answers give the persona. */
  onboarding?: ProfileOnboarding;
  onboardingLoading: boolean;
  onboardingError?: unknown;
}

const firstCursor = { token: '', hasMore: false };

export const firstProfileState = (): ProfileState => ({
  profile: undefined,
  loading: false,
  error: undefined,
  goalActionError: undefined,
  updatingGoalIds: [],
  savingResource: false,
  goalsCursor: firstCursor,
  relationsCursor: firstCursor,
  loadingMoreGoals: false,
  loadingMoreRelations: false,
  onboarding: undefined,
  onboardingLoading: false,
  onboardingError: undefined,
});

/** The state as the actions see it, for as long as their session lasts. */
export interface ProfileScope {
  get: () => ProfileState;
  set: (change: Partial<ProfileState> | ((state: ProfileState) => Partial<ProfileState>)) => void;
  signal: AbortSignal;
}
