import type { NavigateFunction } from 'react-router';
import { useAuthStore } from '#features/account/session/authStore.ts';
import { afterSignInHandoff } from '#features/account/session/referral.ts';
import { appRoutes } from '#routing/paths.ts';

/**
 * Signs in with a code from WeChat, and opens `returnTo`. A new user goes to the sign-in page first, which asks for a
 * phone number. Throws if the service refuses the code.
 */
export async function enterWithWechat(
  code: string,
  returnTo: string,
  navigate: NavigateFunction,
): Promise<void> {
  const result = await useAuthStore.getState().loginWithWechat(code);
  if (result.kind === 'binding') {
    const state = { wechatBindTicket: result.bindingTicket, returnTo };
    await navigate(appRoutes.login, { replace: true, state });
    return;
  }
  afterSignInHandoff();
  await navigate(returnTo, { replace: true });
}
