import { useEffect } from 'react';
import { useLocation, useNavigate } from 'react-router';
import { appRoutes } from '#routing/paths.ts';
import { appLinkPath } from '#hosts/appLinks.ts';
import { getDeepLinkAdapter } from '#hosts/desktop/deepLink.ts';
import { bindingFailureText } from '../binding/bindingFailure.ts';
import { wechatRefusalTexts, signInFailureText } from '../signInFailure.ts';
import { t } from '#i18n/texts.ts';
import { useErrorToast } from '#ui/toast/useErrorToast.ts';
import { useToast } from '#ui/toast/useToast.ts';
import { useAuthStore } from '../../session/authStore.ts';
import { afterSignInHandoff } from '../../session/referral.ts';
import { readReturnTo, takeWechatReturnTo } from '../../session/returnPath.ts';
import { takeDesktopWechatReturn } from '../../externalSignIn/wechatStates.ts';

/**
 * Handles the links that open the desktop application. Such a link leads to a page, or returns the result of a WeChat
 * sign-in or binding.
 */
export function useDesktopWechatLinks(): void {
  const navigate = useNavigate();
  const { state } = useLocation();
  const showToast = useToast();
  const showFailure = useErrorToast();

  useEffect(() => {
    const links = getDeepLinkAdapter();
    if (!links) return undefined;

    async function signIn(code: string): Promise<void> {
      try {
        const result = await useAuthStore.getState().loginWithWechat(code);
        const returnTo = takeWechatReturnTo() ?? readReturnTo(state);
        if (result.kind === 'tokens') {
          afterSignInHandoff();
          await navigate(returnTo, { replace: true });
          return;
        }
        const wechatBindTicket = result.bindingTicket;
        await navigate(appRoutes.login, { replace: true, state: { wechatBindTicket, returnTo } });
      } catch (failure) {
        showFailure(failure, { message: signInFailureText(failure, wechatRefusalTexts) });
      }
    }

    async function bind(code: string): Promise<void> {
      try {
        await useAuthStore.getState().bindWechat(code);
        showToast(t('settings.wechatBoundToast'), 'success');
      } catch (failure) {
        const message = bindingFailureText(failure, 'settings.wechatBindInvalid');
        showFailure(failure, { message });
      }
    }

    async function takeLinks(): Promise<void> {
      for (const link of await links!.takePending()) {
        const wechat = takeDesktopWechatReturn(link);
        if (!wechat) {
          const path = appLinkPath(link);
          if (path) await navigate(path);
          continue;
        }
        const { authed, bootstrapping } = useAuthStore.getState();
        // If the user has already signed in by another method, ignore the result of the WeChat sign-in.
        if (wechat.intent === 'login' && (authed || bootstrapping)) continue;
        await (wechat.intent === 'bind' ? bind(wechat.code) : signIn(wechat.code));
        return;
      }
    }

    const take = () => void takeLinks().catch(showFailure);
    take();
    return links.onPending(take);
  }, [navigate, state, showToast, showFailure]);
}

export function DesktopWechatLinks(): null {
  useDesktopWechatLinks();
  return null;
}
