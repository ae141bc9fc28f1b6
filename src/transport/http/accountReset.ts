import { resetSession } from './generation.ts';
import { clearTokens } from './tokens.ts';
import { stopUploadRecoveries } from './uploadRecoveries.ts';

const signedOut = {
  user: null,
  onboarding: null,
  onboardingLoading: false,
  authed: false,
  loading: false,
  bootstrapping: false,
};

/**
 * Ends the session on this device and tells its store. Settles, and never fails, when the uploads under way have
 * stopped. The caller first voids its own sign-in attempts.
 */
export function resetToSignedOut(
  setState: (state: typeof signedOut & { error: string | null }) => void,
  error: string | null = null,
): Promise<void> {
  const stopped = stopUploadRecoveries();
  clearTokens();
  resetSession();
  setState({ ...signedOut, error });
  return stopped;
}
