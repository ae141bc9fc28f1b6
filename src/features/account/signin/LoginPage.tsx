/*
 * Decides between the startup screen, a redirect and the sign-in form, and provides the login
 * object to everything below it. It reads the store directly, because the context exists only for
 * its children. The hooks must stay above the early returns.
 */
import { Navigate } from 'react-router';
import { useStore } from 'zustand';
import { useAuthStore } from '#features/account/session/authStore.ts';
import { StartupErrorScreen } from '#features/account/session/StartupErrorScreen.tsx';
import { LoginContext } from './LoginContext.ts';
import { LoginFrame } from './LoginFrame.tsx';
import { useLoginPage } from './useLoginPage.ts';
import { useSignInElsewhere } from './useSignInElsewhere.ts';

/** Shows the sign-in page. Pages that require a session can render it themselves, with their own path as `returnTo`. */
export default function LoginPage({ returnTo }: { returnTo?: string }) {
  const authed = useAuthStore((session) => session.authed);
  const bootstrapping = useAuthStore((session) => session.bootstrapping);
  const login = useLoginPage(returnTo);
  const trying = useStore(login.store, ({ runningMethod }) => runningMethod !== undefined);
  useSignInElsewhere(trying);
  if (bootstrapping) return <StartupErrorScreen />;
  // A session can exist before the running method has finished, so the redirect waits until
  // runningMethod is cleared.
  if (authed && !trying) return <Navigate to={login.returnTo} replace />;
  return (
    <LoginContext value={login}>
      <LoginFrame />
    </LoginContext>
  );
}
