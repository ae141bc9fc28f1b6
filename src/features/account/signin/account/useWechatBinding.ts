/*
 * Obtains a WeChat authorization code in one of three ways and links it to the account. The
 * application's plugin and the separate window return the code here, where bindWith sends it and
 * confirms with a toast. The system browser route ends with opening the page, so it never sets
 * wechatBinding.
 */
import { useEffect, useRef, useState } from 'react';
import { isDesktopHost } from '#hosts/facts.ts';
import { buildConfig } from '#base/buildConfig.ts';
import { sessionGuard } from '#transport/session/generation.ts';
import { useAuthStore } from '#features/account/session/authStore.ts';
import { authorizeWechat, hasWechatAuthPlugin } from '#features/account/session/nativeSignIn.ts';
import {
  buildWechatAuthorizeUrl,
  checkWechatPendingState,
  clearWechatBindState,
  createDesktopWechatState,
  createWechatBindState,
} from '#features/account/session/wechatStates.ts';
import type { TextKey } from '#texts/keys.ts';
import { useTranslation } from '#texts/texts.ts';
import { useErrorToast } from '#ui/toast/useErrorToast.ts';
import { useToast } from '#ui/toast/useToast.ts';
import { askInWindow } from './askInWindow.ts';
import { bindingFailureText } from './bindingFailure.ts';

/** Links the user's WeChat account: through its application, the system browser or a window of its own. */
export function useWechatBinding(enabled: boolean) {
  const { t } = useTranslation();
  const showToast = useToast();
  const reportFailure = useErrorToast();
  const [wechatBinding, setWechatBinding] = useState(false);
  const closeWindow = useRef(() => {});
  // Reads the ref at unmount rather than at mount, so it closes the window opened last. Before any
  // window was opened, the call does nothing.
  useEffect(() => () => closeWindow.current(), []);

  const refuse = (reason: TextKey) => void showToast(t(reason), 'error');

  async function bindWith(code: string): Promise<void> {
    await useAuthStore.getState().bindWechat(code);
    showToast(t('settings.wechatBoundToast'), 'success');
  }

  async function bindThroughApplication(): Promise<void> {
    setWechatBinding(true);
    const isSameSession = sessionGuard();
    try {
      const code = await authorizeWechat();
      // No code means no message. A code that arrives after the session has changed is dropped,
      // because it would be linked to another account.
      if (code && isSameSession()) await bindWith(code);
    } catch (failure) {
      reportFailure(failure, undefined, { message: t('settings.wechatBindInvalid') });
    } finally {
      setWechatBinding(false);
    }
  }

  /** The desktop application hears of the outcome by a link. */
  function askInSystemBrowser(): void {
    const { wechatAppId, wechatRedirectOrigin } = buildConfig;
    try {
      const state = createDesktopWechatState('bind');
      const url = buildWechatAuthorizeUrl(wechatAppId, wechatRedirectOrigin, state);
      // With noopener, window.open returns null even on success, so the result can't tell whether
      // a window opened. The catch covers only errors thrown while creating the state or the
      // address, or by the call itself.
      window.open(url, '_blank', 'noopener,noreferrer');
    } catch {
      refuse('login.wechatUnavailable');
    }
  }

  async function bindThroughWindow(): Promise<void> {
    // Everything up to opening the window must run without an await. Browsers tend to block
    // windows that aren't opened directly by the user's click.
    let asked: ReturnType<typeof askInWindow>;
    try {
      const state = createWechatBindState();
      asked = askInWindow(
        buildWechatAuthorizeUrl(buildConfig.wechatAppId, location.origin, state),
        state,
      );
    } catch {
      refuse('settings.wechatBindInvalid');
      return;
    }
    if (!asked) {
      // No answer can arrive without a window, so the state created for it is removed.
      clearWechatBindState();
      refuse('settings.wechatPopupBlocked');
      return;
    }
    closeWindow.current = asked.close;
    setWechatBinding(true);
    try {
      const answer = await asked.answer;
      if (!answer) return;
      // The code is used only if the state that came back with it passes the check against the
      // pending one.
      if (checkWechatPendingState(answer.state)) await bindWith(answer.code);
      else refuse('settings.wechatBindInvalid');
    } catch (failure) {
      const message = bindingFailureText(failure, 'settings.wechatBindInvalid');
      reportFailure(failure, undefined, { message });
    } finally {
      // Also runs when there was no answer or the binding failed, so the window doesn't outlive
      // the attempt.
      asked.close();
      setWechatBinding(false);
    }
  }

  function startWechatBinding(): void {
    if (wechatBinding || !enabled) return;
    // The plugin takes precedence: a desktop host that has it doesn't go through the system
    // browser.
    if (hasWechatAuthPlugin()) void bindThroughApplication();
    else if (isDesktopHost()) askInSystemBrowser();
    else void bindThroughWindow();
  }

  return { wechatBinding, startWechatBinding };
}
