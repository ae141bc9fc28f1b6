import type { Loading } from '#base/loading.ts';
import type { ProfileOnboarding } from '../persona/personaOnboarding.ts';
import type { Profile } from '../profile.ts';

/** How far a list has been loaded. */
export interface ListCursor {
  /** The token of the next page. Empty for the first page. */
  token: string;
  hasMore: boolean;
}

export interface ProfileState extends Loading {
  profile?: Profile;
  /** The error of the last change to a goal or a person. */
  goalActionError?: unknown;
  /** Ids of the goals and people that are being changed or deleted. */
  savingIds: readonly string[];
  /** Set while a goal or a person is being deleted, or while people are being merged. */
  savingResource: boolean;
  goalsCursor: ListCursor;
  relationsCursor: ListCursor;
  loadingMoreGoals: boolean;
  loadingMoreRelations: boolean;
  /** The questionnaire that determines the user's persona. */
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
  savingIds: [],
  savingResource: false,
  goalsCursor: firstCursor,
  relationsCursor: firstCursor,
  loadingMoreGoals: false,
  loadingMoreRelations: false,
  onboarding: undefined,
  onboardingLoading: false,
  onboardingError: undefined,
});

/** Access to the state for its actions. The signal is aborted when the session ends. */
export interface ProfileScope {
  get: () => ProfileState;
  set: (change: Partial<ProfileState> | ((state: ProfileState) => Partial<ProfileState>)) => void;
  signal: AbortSignal;
}
