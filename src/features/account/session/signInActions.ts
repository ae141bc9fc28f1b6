import { apiFacade } from '#transport/calls/facade.ts';
import type { TokenSet } from '#transport/session/tokenSet.ts';
import type { Credentials } from '#features/account/signin/calls.ts';
import type { OAuthCredential } from '#features/account/oauth.ts';
import type { CompleteSignIn } from './completeSignIn.ts';
import type { LoginResult } from './loginResult.ts';
import { signInGuard } from './signInAttempt.ts';

/** The page tells in its own words why these failed. */
const silently = { messageOf: () => '' };

/** Every way of signing in. */
export function signInActions(completeSignIn: CompleteSignIn) {
  const signInBy =
    <Inputs extends unknown[]>(call: (...inputs: Inputs) => Promise<TokenSet>) =>
    (...inputs: Inputs): Promise<void> =>
      completeSignIn(() => call(...inputs));

  return {
    signIn: (credentials: Credentials, remember = true): Promise<void> =>
      completeSignIn(() => apiFacade.login(credentials), { remember }),
    signInWithSMS: signInBy(apiFacade.smsLogin),
    signInWithEmailCode: signInBy(apiFacade.emailCodeLogin),
    signInWithMiniProgram: signInBy(apiFacade.exchangeWechatMiniProgramLogin),
    bindWechatPhone: signInBy(apiFacade.bindWechatPhone),
    register: signInBy(apiFacade.register),
    registerWithPhone: signInBy(apiFacade.registerWithPhone),
    resetPassword: signInBy(apiFacade.resetPassword),
    resetPasswordWithPhone: signInBy(apiFacade.resetPasswordWithPhone),

    /** Signs in at once when the identity has an account; else the result holds a ticket for a new one. */
    async loginWithWechat(code: string): Promise<LoginResult> {
      const result = await apiFacade.wechatLogin(code);
      if (result.kind === 'tokens') await completeSignIn(async () => result.tokens);
      return result;
    },

    /** The same for other providers. */
    async loginWithOAuth(provider: string, credential: OAuthCredential): Promise<LoginResult> {
      const isCurrent = signInGuard();
      const result = await apiFacade.oauthLogin(provider, credential);
      if (!isCurrent()) throw new Error('Authentication changed');
      if (result.kind === 'tokens') await completeSignIn(async () => result.tokens, silently);
      return result;
    },

    completeOAuthLogin: (input: Parameters<typeof apiFacade.completeOAuthLogin>[0]) =>
      completeSignIn(() => apiFacade.completeOAuthLogin(input), silently),
  };
}
