import { takeMiniProgramLoginAttempt } from '#features/account/externalSignIn/miniProgramLogin.ts';
import { useAuthStore } from '#features/account/session/authStore.ts';
import { afterSignInHandoff } from '#features/account/session/referral.ts';
import { hasRestorableSession } from '#transport/session/tokens.ts';

/** Signs in with the code that the mini program has added to the URL fragment. Returns the path to open next. */
export async function signInFromMiniProgram(fragment: string): Promise<string> {
  const answer = new URLSearchParams(fragment.slice(1));
  const attempt = takeMiniProgramLoginAttempt(answer.get('state') ?? '');
  const code = answer.get('code') ?? '';
  if (!attempt || !/^[\w-]{43}$/.test(code) || hasRestorableSession())
    throw new Error('Invalid mini program callback');
  await useAuthStore.getState().signInWithMiniProgram(code, attempt.verifier);
  afterSignInHandoff();
  return attempt.returnTo;
}
