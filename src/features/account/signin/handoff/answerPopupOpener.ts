import { openChannel } from '#base/openChannel.ts';
import {
  buildWechatPopupMessage,
  wechatPopupChannelName,
} from '#features/account/session/wechatPopup.ts';

/** Brings the answer to the settings page that opened this window, which then closes. False when nobody can hear it. */
export function answerPopupOpener(code: string, state: string): boolean {
  const answer = buildWechatPopupMessage(code, state);
  const opener = window.opener as Window | null;
  const hasOpener = opener !== null && !opener.closed;
  const channel = openChannel(wechatPopupChannelName(state));
  if (!channel && !hasOpener) return false;
  channel?.postMessage(answer);
  if (hasOpener) opener.postMessage(answer, location.origin);
  // A channel that closes at once may lose what was posted.
  setTimeout(() => {
    channel?.close();
    window.close();
  }, 50);
  return true;
}
