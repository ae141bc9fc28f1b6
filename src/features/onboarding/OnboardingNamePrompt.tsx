import { useState } from 'react';
import { Navigate, useLocation } from 'react-router';
import { useAuthStore } from '#features/account/session/authStore.ts';
import { needsOnboarding } from '#features/account/user/needsOnboarding.ts';
import type { User } from '#features/account/user/user.ts';
import { appRoutes } from '#routing/paths.ts';
import { OnboardingWizard } from './OnboardingWizard.tsx';
import { returnTarget } from './returnTarget.ts';

/**
 * Shows the onboarding if a route guard redirected this user here. This is decided only once, so that the final screen
 * still appears after the last answer.
 */
function OnboardingEntry({ user }: { user: User }) {
  const { state } = useLocation();
  const isSentHere = state?.onboardingUserId === user.id;
  const [expected] = useState(() => isSentHere && needsOnboarding(user));
  if (expected) return <OnboardingWizard user={user} />;
  // The onboarding is already complete. If a route guard redirected the user here, open the page that they requested.
  return <Navigate to={isSentHere ? returnTarget(state) : appRoutes.home} replace />;
}

/** Asks a new user some questions before the application opens. */
export default function OnboardingNamePrompt() {
  const user = useAuthStore((session) => session.user);
  // Leave this page while the user's data is loading. The route guard redirects here again afterwards.
  if (!user) return <Navigate to={appRoutes.home} replace />;
  return <OnboardingEntry key={user.id} user={user} />;
}
