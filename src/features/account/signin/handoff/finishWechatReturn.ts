import type { NavigateFunction } from 'react-router';
import { abortableDelay } from '#base/abortable.ts';
import { openChannel } from '#base/openChannel.ts';
import {
  buildCliOAuthReturnUrl,
  isCliOAuthState,
} from '#features/account/externalSignIn/cliSignIn.ts';
import {
  buildWechatPopupMessage,
  wechatPopupChannelName,
} from '#features/account/externalSignIn/wechatPopup.ts';
import {
  buildDesktopWechatLink,
  checkWechatPendingState,
  isDesktopWechatState,
  isWechatPopupState,
} from '#features/account/externalSignIn/wechatStates.ts';
import { takeWechatReturnTo } from '#features/account/session/returnPath.ts';
import { t } from '#i18n/texts.ts';
import { appRoutes } from '#routing/paths.ts';
import type { ReportFailure } from '#ui/toast/useErrorToast.ts';
import { wechatRefusalTexts, signInFailureText } from '../signInFailure.ts';
import { enterWithWechat } from './enterWithWechat.ts';

/**
 * Sends the code to the settings page that opened this popup, and closes the popup. Returns false if the popup stays
 * open.
 */
async function answerPopupOpener(code: string, state: string): Promise<boolean> {
  const answer = buildWechatPopupMessage(code, state);
  const opener = window.opener as Window | null;
  const hasOpener = opener !== null && !opener.closed;
  const channel = openChannel(wechatPopupChannelName(state));
  if (!channel && !hasOpener) return false;
  channel?.postMessage(answer);
  if (hasOpener) opener.postMessage(answer, location.origin);
  // A channel that closes at once may lose its last message.
  await abortableDelay(50);
  channel?.close();
  window.close();
  return window.closed;
}

/**
 * Another program or window that waits for the response from WeChat. `address` is the URL that delivers the response.
 */
export interface OtherProgram {
  program: 'terminal' | 'desktop' | 'window';
  address?: string;
}

/** Handles the redirect from WeChat. Signs the user in, or returns the program that started the request. */
export async function finishWechatReturn(
  query: URLSearchParams,
  navigate: NavigateFunction,
  reportFailure: ReportFailure,
): Promise<OtherProgram | undefined> {
  const code = query.get('code');
  const state = query.get('state') ?? '';

  const terminal =
    isCliOAuthState(state) && buildCliOAuthReturnUrl(code, query.get('error'), state);
  if (terminal) return { program: 'terminal', address: terminal };
  if (!code) return finishWithoutCode(state, navigate);
  if (isDesktopWechatState(state)) {
    return { program: 'desktop', address: buildDesktopWechatLink(code, state) };
  }
  if (isWechatPopupState(state)) return finishPopup(code, state, navigate);
  await signIn(code, state, navigate, reportFailure);
  return undefined;
}

async function finishWithoutCode(
  state: string,
  navigate: NavigateFunction,
): Promise<OtherProgram | undefined> {
  // The user has refused to bind WeChat, so close this popup. The settings page is still open in the other window.
  if (isWechatPopupState(state)) window.close();
  if (window.closed) return { program: 'window' };
  await navigate(appRoutes.login, { replace: true, state: { returnTo: takeWechatReturnTo() } });
  return undefined;
}

/** Sends the code to the settings page in the other window. If this popup stays open, it shows the settings itself. */
async function finishPopup(
  code: string,
  state: string,
  navigate: NavigateFunction,
): Promise<OtherProgram | undefined> {
  if (await answerPopupOpener(code, state)) return { program: 'window' };
  await navigate(appRoutes.settings, { replace: true });
  return undefined;
}

async function signIn(
  code: string,
  state: string,
  navigate: NavigateFunction,
  reportFailure: ReportFailure,
): Promise<void> {
  const goToLogin = (context: object) =>
    navigate(appRoutes.login, { replace: true, state: context });
  const returnTo = takeWechatReturnTo() ?? appRoutes.home;
  if (!checkWechatPendingState(state)) {
    await goToLogin({ loginNotice: t('login.wechatCallbackExpired') });
    return;
  }
  try {
    await enterWithWechat(code, returnTo, navigate);
  } catch (failure) {
    const message = signInFailureText(failure, wechatRefusalTexts);
    reportFailure(failure, { message });
    await goToLogin({ returnTo });
  }
}
