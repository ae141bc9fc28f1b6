import type { InterestTopic } from '#models/people/interestTopic.ts';

export type OnboardingStatus = 'not_started' | 'in_progress' | 'completed';

/** Steps of the onboarding, in their order. */
export type OnboardingStep = 'basic_profile' | 'work_context' | 'interests' | 'personal_context';

/** Profile that the user has entered. */
export interface DeclaredProfile {
  display_name: string;
  occupation: string;
  industry: string;
  /** Interests in the user's own words. `interest_topics` come from a list. */
  interests: string[];
  interest_topics: InterestTopic[];
  personal_context: string;
}

/** The signed-in account. Times are in ISO 8601 and UTC, or empty if the service sends none. */
export interface User {
  id: number;
  email: string;
  username: string;
  avatar_url?: string;
  phone?: string;
  wechat_bound: boolean;
  /** Sign-in methods of the account. `provider` is for example "email", "phone", "wechat" or "apple". */
  auth_bindings: { provider: string; issuer: string; bound_at: string }[];
  declared_profile?: DeclaredProfile;
  onboarding_status?: OnboardingStatus;
  onboarding_step?: OnboardingStep;
  is_admin: boolean;
  created_at: string;
  updated_at: string;
}

const placeholderDomain = `@${import.meta.env.VITE_PLACEHOLDER_EMAIL_DOMAIN}`;

/**
 * Returns the user's email address. Returns an empty string for the placeholder that the service creates for an account
 * without an email address.
 */
export const ownEmail = ({ email }: User): string =>
  email.endsWith(placeholderDomain) ? '' : email;

export const emptyProfile = (): DeclaredProfile => ({
  display_name: '',
  occupation: '',
  industry: '',
  interests: [],
  interest_topics: [],
  personal_context: '',
});
