import type { User } from './user.ts';

/** Whether a new user must still answer questions before using the application. */
export const needsOnboarding = (user: User | null | undefined): boolean =>
  user?.onboarding_status !== undefined && user.onboarding_status !== 'completed';
