/** Whether the user still has to introduce themselves. A status that the service didn't tell is no reason to ask. */
export const needsOnboarding = (user: { onboarding_status?: string } | null | undefined): boolean =>
  user?.onboarding_status !== undefined && user.onboarding_status !== 'completed';
