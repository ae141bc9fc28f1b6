/*
 * Decides whether a page may be shown: each guard reads a store, shows a placeholder while the
 * answer is unknown, and then renders its children or redirects. The guards for sign-in and
 * onboarding pass the current address along in the router's state. `RequireOnboarding` shows its
 * children when loading has ended without a user, so it doesn't replace `RequireSignIn`.
 */
import { type ReactNode, useEffect } from 'react';
import { Navigate, useLocation } from 'react-router';
import {
  isEnterpriseEdition,
  useAuthConfigStore,
} from '#features/account/session/authConfigStore.ts';
import { useAuthStore } from '#features/account/session/authStore.ts';
import { StartupErrorScreen } from '#features/account/session/StartupErrorScreen.tsx';
import { needsOnboarding } from '#features/account/user/needsOnboarding.ts';
import { useTranslation } from '#i18n/texts.ts';
import { appRoutes } from '#routing/paths.ts';
import { useWasTrue } from '#ui/environment/useWasTrue.ts';
import { PageSpinner } from '#ui/page/PageSpinner.tsx';
import { LoadedView } from '#ui/status/LoadedView.tsx';

interface Guarded {
  children: ReactNode;
}

/** Returns the current address, to which the user returns after signing in or onboarding. */
function useReturnTo(): string {
  const { pathname, search, hash } = useLocation();
  return pathname + search + hash;
}

export function RequireSignIn({ children }: Guarded) {
  const { authed, bootstrapping, refusal, leaving } = useAuthStore();
  const returnTo = useReturnTo();
  const { t } = useTranslation();
  // This screen also shows that the session is still being restored.
  if (bootstrapping) return <StartupErrorScreen />;
  // This must come after the check of `bootstrapping`, because until the session is restored,
  // `authed` being false doesn't mean that the user is signed out.
  if (authed) return children;
  if (leaving === 'onceOnline')
    return (
      <PageSpinner>
        <output>{t('errors.signedOutOffline')}</output>
      </PageSpinner>
    );
  // The page is about to be left, so a redirect here would briefly show the sign-in page.
  if (leaving) return <PageSpinner />;
  // `replace` drops the guarded address from the history. Otherwise, going back would lead to it
  // and redirect again.
  return <Navigate to={appRoutes.login} state={{ returnTo, loginNotice: refusal }} replace />;
}

export function RequireOnboarding({ children }: Guarded) {
  const { user, loading } = useAuthStore();
  const returnTo = useReturnTo();
  // Once the page is shown, it stays while the account is loaded again, because the user may be writing in it.
  const isShown = useWasTrue(user !== null || !loading);
  if (!isShown) return <StartupErrorScreen />;
  // `user` can still be null here, if loading has ended without an account. The children are shown
  // then.
  if (user && needsOnboarding(user)) {
    const state = { returnTo, onboardingUserId: user.id };
    return <Navigate to={appRoutes.onboarding} state={state} replace />;
  }
  return children;
}

export function RequireEnterpriseKnowledge({ children }: Guarded) {
  const { config, error, load } = useAuthConfigStore();
  // `void` makes the effect return undefined, because React would take a returned promise for a
  // cleanup function.
  useEffect(() => void load(), [load]);
  // The redirect needs a loaded configuration. After an error, the user stays at this address and
  // can call `load` again.
  return (
    <LoadedView loaded={{ value: config, error, reload: load }} placeholder={<PageSpinner />}>
      {(edition) =>
        isEnterpriseEdition(edition) ? children : <Navigate to={appRoutes.home} replace />
      }
    </LoadedView>
  );
}
