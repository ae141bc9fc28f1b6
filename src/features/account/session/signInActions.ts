/*
 * Wraps the sign-in requests so that the tokens they return all pass through the `completeSignIn`
 * that the caller supplies. Where tokens are the only result, `completeSignIn` receives the
 * request as a function and runs it itself. The WeChat and OAuth logins can end without tokens, so
 * they send their request first and hand over only tokens that have already arrived.
 */
import { miniProgramAuthApi, signInApi } from '#features/account/api.ts';
import type { OAuthCredential } from '#features/account/oauth.ts';
import type { TokenSet } from '#transport/session/tokenSet.ts';
import type { LoginResult } from '../externalSignIn/loginResult.ts';
import type { CompleteSignIn } from './completeSignIn.ts';
import { signInGuard } from './signInAttempt.ts';

export function signInActions(completeSignIn: CompleteSignIn) {
  // Fits requests with a single input. `signInWithMiniProgram` takes two arguments and therefore
  // calls `completeSignIn` directly.
  const signInBy =
    <Input>(call: (input: Input) => Promise<TokenSet>) =>
    (input: Input): Promise<void> =>
      completeSignIn(() => call(input));

  return {
    signIn: signInBy(signInApi.login),
    signInWithSMS: signInBy(signInApi.smsLogin),
    signInWithEmailCode: signInBy(signInApi.emailCodeLogin),
    signInWithMiniProgram: (loginCode: string, verifier: string): Promise<void> =>
      completeSignIn(() => miniProgramAuthApi.exchangeWechatMiniProgramLogin(loginCode, verifier)),
    bindWechatPhone: signInBy(signInApi.bindWechatPhone),
    register: signInBy(signInApi.register),
    registerWithPhone: signInBy(signInApi.registerWithPhone),
    resetPassword: signInBy(signInApi.resetPassword),
    resetPasswordWithPhone: signInBy(signInApi.resetPasswordWithPhone),

    /**
     * Signs in if the WeChat identity belongs to an account. Otherwise, the result contains a ticket for creating an
     * account.
     */
    async loginWithWechat(code: string): Promise<LoginResult> {
      const result = await signInApi.wechatLogin(code);
      if (result.kind === 'tokens') await completeSignIn(async () => result.tokens);
      return result;
    },

    /** Signs in through any provider except WeChat. The result is a ticket if the user has no account yet. */
    async loginWithOAuth(provider: string, credential: OAuthCredential): Promise<LoginResult> {
      // Take the guard before the request: it compares with the state at this moment. If another
      // sign-in starts or the session changes meanwhile, the result is dropped with an error and
      // its tokens never reach `completeSignIn`.
      const isCurrent = signInGuard();
      const result = await signInApi.oauthLogin(provider, credential);
      if (!isCurrent()) throw new Error('Authentication changed');
      if (result.kind === 'tokens') await completeSignIn(async () => result.tokens);
      return result;
    },

    completeOAuthLogin: signInBy(signInApi.completeOAuthLogin),
  };
}
