import type { User } from './user.ts';

/** Whether questions are left that a new user answers before the application opens. */
export const needsOnboarding = (user: User | null | undefined): boolean =>
  user?.onboarding_status !== undefined && user.onboarding_status !== 'completed';
