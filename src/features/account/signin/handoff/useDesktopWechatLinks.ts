import { useEffect } from 'react';
import { useLocation, useNavigate } from 'react-router';
import { appLinkPath } from '#hosts/appLinks.ts';
import { getDeepLinkAdapter } from '#hosts/desktop/deepLink.ts';
import { t } from '#i18n/texts.ts';
import { useErrorToast } from '#ui/toast/useErrorToast.ts';
import { useToast } from '#ui/toast/useToast.ts';
import { takeDesktopWechatReturn } from '../../externalSignIn/wechatStates.ts';
import { useAuthStore } from '../../session/authStore.ts';
import { readReturnTo, takeWechatReturnTo } from '../../session/returnPath.ts';
import { bindingFailureText } from '../binding/bindingFailure.ts';
import { wechatRefusalTexts, signInFailureText } from '../signInFailure.ts';
import { enterWithWechat } from './enterWithWechat.ts';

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
      const returnTo = takeWechatReturnTo() ?? readReturnTo(state);
      try {
        await enterWithWechat(code, returnTo, navigate);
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

    /** Opens the waiting links. Ignores those that follow a result from WeChat. */
    async function openLinks(): Promise<void> {
      for (const link of await links!.takePending()) {
        const wechat = takeDesktopWechatReturn(link);
        if (wechat?.intent === 'bind') return bind(wechat.code);
        // If the user has already signed in by another method, ignore the result of the WeChat sign-in.
        const { authed, bootstrapping } = useAuthStore.getState();
        if (wechat && !authed && !bootstrapping) return signIn(wechat.code);
        const path = appLinkPath(link);
        if (path) await navigate(path);
      }
    }

    const open = () => void openLinks().catch(showFailure);
    open();
    return links.onPending(open);
  }, [navigate, state, showToast, showFailure]);
}

export function DesktopWechatLinks(): null {
  useDesktopWechatLinks();
  return null;
}
