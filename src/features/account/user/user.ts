import type { InterestTopic } from '#models/people/interestTopic.ts';

export type OnboardingStatus = 'not_started' | 'in_progress' | 'completed';

/** In the order in which a new user answers them. */
export type OnboardingStep = 'basic_profile' | 'work_context' | 'interests' | 'personal_context';

/** What users say about themselves. */
export interface DeclaredProfile {
  display_name: string;
  occupation: string;
  industry: string;
  /** In the user's own words; topics are chosen from a list. */
  interests: string[];
  interest_topics: InterestTopic[];
  personal_context: string;
}

/** The signed-in account. Times are ISO 8601 in UTC, and empty when the service gives none. */
export interface User {
  id: number;
  email: string;
  username: string;
  avatar_url?: string;
  phone?: string;
  wechat_bound: boolean;
  /** The ways to sign in to the account, by provider: "email", "phone", "wechat", "apple" … */
  auth_bindings: { provider: string; issuer: string; bound_at: string }[];
  declared_profile?: DeclaredProfile;
  onboarding_status?: OnboardingStatus;
  onboarding_step?: OnboardingStep;
  is_admin: boolean;
  created_at: string;
  updated_at: string;
}

const placeholderDomain = `@${import.meta.env.VITE_PLACEHOLDER_EMAIL_DOMAIN}`;

/** Empty also where the service made one up, as it does for an account that began with a phone number. */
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
