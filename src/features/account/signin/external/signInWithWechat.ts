/*
 * Starts the WeChat sign-in by one of three routes. With the native plugin, the code comes back to
 * this call, which also exchanges it. In the desktop shell and in the browser, WeChat's page opens
 * instead and this call ends early; `finishWechatReturn` later handles the redirect and uses the
 * state to tell the cases apart.
 */
import { buildConfig } from '#base/buildConfig.ts';
import {
  authorizeWechat,
  hasWechatAuthPlugin,
} from '#features/account/externalSignIn/nativeSignIn.ts';
import {
  buildWechatAuthorizeUrl,
  createDesktopWechatState,
  createWechatLoginState,
} from '#features/account/externalSignIn/wechatStates.ts';
import { useAuthStore } from '#features/account/session/authStore.ts';
import { rememberWechatReferral } from '#features/account/session/referral.ts';
import { rememberWechatReturnTo } from '#features/account/session/returnPath.ts';
import { isDesktopHost } from '#hosts/facts.ts';
import { t } from '#i18n/texts.ts';
import type { Login } from '../login.ts';
import { sentCode } from '../sentCode.ts';
import { wechatRefusalTexts } from '../signInFailure.ts';
import { waitForOtherApp, openNextPage, reportSignInFailure } from '../trySignIn.ts';

/**
 * Signs in with WeChat. The user agrees in the WeChat app, in the system browser, or on WeChat's page in this window.
 */
export async function signInWithWechat(login: Login): Promise<void> {
  const { returnTo, referral, showToast } = login;
  // These must be stored before the user leaves, because a page load discards the `login` object
  // that holds them.
  rememberWechatReturnTo(returnTo);
  if (referral) rememberWechatReferral(referral);

  if (hasWechatAuthPlugin()) {
    await signInThroughApp(login).catch((failure: unknown) =>
      reportSignInFailure(login, failure, wechatRefusalTexts),
    );
    return;
  }
  const { wechatAppId, wechatRedirectOrigin } = buildConfig;
  const inDesktopShell = isDesktopHost();
  try {
    if (inDesktopShell) {
      const state = createDesktopWechatState();
      // The redirect goes to the configured origin, since it arrives in the system browser, from
      // where `finishWechatReturn` passes the code on through a desktop link.
      const url = buildWechatAuthorizeUrl(wechatAppId, wechatRedirectOrigin, state);
      window.open(url, '_blank', 'noopener,noreferrer');
      showToast(t('login.wechatBrowserOpened'), 'info');
    } else {
      const state = createWechatLoginState();
      sentCode.remove();
      location.assign(buildWechatAuthorizeUrl(wechatAppId, location.origin, state));
    }
  } catch {
    showToast(
      t(inDesktopShell ? 'login.wechatUnavailable' : 'login.oauthStateUnavailable'),
      'error',
    );
  }
}

async function signInThroughApp(login: Login): Promise<void> {
  const code = await waitForOtherApp(login, authorizeWechat);
  if (!code) return;
  const result = await useAuthStore.getState().loginWithWechat(code);
  if (result.kind === 'tokens') {
    await openNextPage(login);
    return;
  }
  // A new user stays at the same address, and the ticket travels in the history state for the step
  // that binds the phone number.
  const { pathname, search, hash } = location;
  const state = { wechatBindTicket: result.bindingTicket, returnTo: login.returnTo };
  await login.navigate({ pathname, search, hash }, { replace: true, state });
}
