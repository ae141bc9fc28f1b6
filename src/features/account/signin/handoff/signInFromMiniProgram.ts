import { hasRestorableSession } from '#transport/session/tokens.ts';
import { useAuthStore } from '#features/account/session/authStore.ts';
import { takeMiniProgramLoginAttempt } from '#features/account/externalSignIn/miniProgramLogin.ts';

/** Signs in with what the mini program put behind the "#" of the address. Returns where the visitor wanted to go. */
export async function signInFromMiniProgram(fragment: string): Promise<string> {
  const answer = new URLSearchParams(fragment.slice(1));
  const attempt = takeMiniProgramLoginAttempt(answer.get('state') ?? '');
  const code = answer.get('code') ?? '';
  if (!attempt || !/^[\w-]{43}$/.test(code) || hasRestorableSession())
    throw new Error('Invalid mini program callback');
  await useAuthStore.getState().signInWithMiniProgram(code, attempt.verifier);
  return attempt.returnTo;
}
