/*
 * Gets an authorization code in one of three ways: through the native plugin, in the system
 * browser on a desktop host, or else in a popup. The plugin and the popup end in `bindWith`, while
 * the system browser path only opens the page. The plugin path waits outside `save`, so the user
 * can ask again. The popup path waits inside it, so `wechatBinding` blocks another start until the
 * popup is done.
 */
import { useEffect, useRef } from 'react';
import { buildConfig } from '#base/buildConfig.ts';
import {
  authorizeWechat,
  hasWechatAuthPlugin,
} from '#features/account/externalSignIn/nativeSignIn.ts';
import {
  buildWechatAuthorizeUrl,
  checkWechatPendingState,
  clearWechatBindState,
  createDesktopWechatState,
  createWechatBindState,
} from '#features/account/externalSignIn/wechatStates.ts';
import { useAuthStore } from '#features/account/session/authStore.ts';
import { isDesktopHost } from '#hosts/facts.ts';
import type { TextKey } from '#i18n/keys.ts';
import { useTranslation } from '#i18n/texts.ts';
import { useSaving } from '#ui/toast/useSaving.ts';
import { useToast } from '#ui/toast/useToast.ts';
import { bindingFailureText } from './bindingFailure.ts';
import { openWechatPopup } from './openWechatPopup.ts';
import { useAnswerFromElsewhere } from './useAnswerFromElsewhere.ts';

/**
 * Links a WeChat account to the user's account. The user agrees in the WeChat app, in the system browser or in a popup.
 */
export function useWechatBinding(enabled: boolean) {
  const { t } = useTranslation();
  const showToast = useToast();
  const { saving: wechatBinding, save } = useSaving();
  const { waits: waitsForWechat, waitFor } = useAnswerFromElsewhere();
  // Starts as an empty function so that the cleanup below can call it even if no popup was opened.
  const closePopup = useRef(() => {});
  // Closing the popup on unmount also resolves its answer to undefined, so the pending `save` ends
  // without binding anything.
  useEffect(() => () => closePopup.current(), []);

  const showError = (reason: TextKey) => void showToast(t(reason), 'error');

  async function bindWith(code: string): Promise<void> {
    await useAuthStore.getState().bindWechat(code);
    showToast(t('settings.wechatBoundToast'), 'success');
  }

  async function bindThroughWechatApp(): Promise<void> {
    const answer = authorizeWechat();
    // A rejected answer passes this check too, because `waitFor` only waits for it to settle. The
    // error then surfaces at the `await` inside `save`.
    if (!(await waitFor(answer))) return;
    await save(async () => {
      const code = await answer;
      if (code) await bindWith(code);
    }, t('settings.wechatBindInvalid'));
  }

  /** Opens WeChat's page in the system browser. The desktop application receives the result through a link. */
  function openSystemBrowser(): void {
    const { wechatAppId, wechatRedirectOrigin } = buildConfig;
    try {
      const state = createDesktopWechatState('bind');
      const url = buildWechatAuthorizeUrl(wechatAppId, wechatRedirectOrigin, state);
      // With `noopener`, `window.open` returns null even on success, so the result can't show
      // whether the page was opened.
      window.open(url, '_blank', 'noopener,noreferrer');
    } catch {
      showError('login.wechatUnavailable');
    }
  }

  function bindThroughPopup(): void {
    let popup: ReturnType<typeof openWechatPopup>;
    try {
      const state = createWechatBindState();
      // Nothing may be awaited before this call, because the browser may block a popup that isn't
      // opened directly by the click.
      popup = openWechatPopup(
        buildWechatAuthorizeUrl(buildConfig.wechatAppId, location.origin, state),
        state,
      );
    } catch {
      showError('settings.wechatBindInvalid');
      return;
    }
    if (!popup) {
      // No answer can arrive for a blocked popup, so the state created above is dropped.
      clearWechatBindState();
      showError('settings.wechatPopupBlocked');
      return;
    }
    closePopup.current = popup.close;
    const { answer, close } = popup;
    void save(
      async () => {
        const wechatAnswer = await answer;
        // The popup was closed without an answer, which ends the attempt without a message.
        if (!wechatAnswer) return;
        // The code is used only if the state that came back with it passes the check against the
        // pending one.
        if (checkWechatPendingState(wechatAnswer.state)) await bindWith(wechatAnswer.code);
        else showError('settings.wechatBindInvalid');
      },
      (failure) => bindingFailureText(failure, 'settings.wechatBindInvalid'),
    ).finally(close);
  }

  // Does nothing while a binding is being saved. A wait for the WeChat app doesn't count as
  // saving, so another click then starts a new request.
  function startWechatBinding(): void {
    if (wechatBinding || !enabled) return;
    if (hasWechatAuthPlugin()) void bindThroughWechatApp();
    else if (isDesktopHost()) openSystemBrowser();
    else bindThroughPopup();
  }

  return {
    wechatBinding,
    /** Whether the WeChat app has been opened and has not responded yet. */
    waitsForWechat,
    startWechatBinding,
  };
}
