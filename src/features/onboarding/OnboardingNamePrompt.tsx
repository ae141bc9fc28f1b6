import { useState } from 'react';
import { Navigate, useLocation } from 'react-router';
import { appRoutes } from '#routing/paths.ts';
import { useAuthStore } from '#features/account/session/authStore.ts';
import { needsOnboarding } from '#features/account/user/needsOnboarding.ts';
import type { User } from '#features/account/user/user.ts';
import { OnboardingWizard } from './OnboardingWizard.tsx';
import { returnTarget } from './returnTarget.ts';

/** Lets in only whom a guard sent here. The last answer must not throw the user out, so it is decided once. */
function OnboardingEntry({ user }: { user: User }) {
  const { state } = useLocation();
  const isSentHere = state?.onboardingUserId === user.id;
  const [expected] = useState(() => isSentHere && needsOnboarding(user));
  if (expected) return <OnboardingWizard user={user} />;
  // Whoever comes back once all is answered still wants to go where they were going, such as into a project.
  return <Navigate to={isSentHere ? returnTarget(state) : appRoutes.home} replace />;
}

/** What a new user is asked before the application opens. */
export default function OnboardingNamePrompt() {
  const user = useAuthStore((session) => session.user);
  // A user who is loaded later is sent here again.
  if (!user) return <Navigate to={appRoutes.home} replace />;
  return <OnboardingEntry key={user.id} user={user} />;
}
