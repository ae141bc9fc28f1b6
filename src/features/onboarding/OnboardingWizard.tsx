import { useEffect, useState } from 'react';
import { Navigate, useLocation } from 'react-router';
import { useStore } from 'zustand';
import { useAuthStore } from '#features/account/session/authStore.ts';
import type { User } from '#features/account/user/user.ts';
import { useTranslation } from '#i18n/texts.ts';
import { Spinner } from '#ui/base/Spinner.tsx';
import { LoadFailedView } from '#ui/status/LoadFailedView.tsx';
import { CompletionScreen } from './CompletionScreen.tsx';
import { loadWizard } from './loadWizard.ts';
import { QuestionScreen } from './QuestionScreen.tsx';
import { returnTarget } from './returnTarget.ts';
import { createWizardStore } from './wizardStore.ts';

/** Shows the screens of the onboarding. It begins at the first step that the user hasn't answered yet. */
export function OnboardingWizard({ user }: { user: User }) {
  const { t, language } = useTranslation();
  const returnTo = returnTarget(useLocation().state);
  const [store] = useState(createWizardStore);
  const { screen, loaded, wasComplete, error } = useStore(store);
  const loadError = useAuthStore((session) => session.error);
  // The service returns suggestions in the language of the request, so load them again when the language changes.
  useEffect(() => void loadWizard(store), [store, language]);

  if (!loaded) {
    return (
      <main className="grid min-h-dvh place-items-center p-6">
        {error ? (
          <LoadFailedView message={t(error)} cause={loadError} onRetry={() => loadWizard(store)} />
        ) : (
          <output className="flex items-center gap-3 text-muted">
            <Spinner />
            {t('onboard.loading')}
          </output>
        )}
      </main>
    );
  }
  if (screen !== 'complete') {
    return <QuestionScreen store={store} screen={screen} user={user} returnTo={returnTo} />;
  }
  // The user had completed the onboarding before this page was opened, for example on another device.
  if (wasComplete) return <Navigate to={returnTo} replace />;
  return <CompletionScreen store={store} user={user} returnTo={returnTo} />;
}
