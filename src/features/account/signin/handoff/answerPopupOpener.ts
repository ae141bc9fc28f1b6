import { abortableDelay } from '#base/abortable.ts';
import { openChannel } from '#base/openChannel.ts';
import {
  buildWechatPopupMessage,
  wechatPopupChannelName,
} from '#features/account/elsewhere/wechatPopup.ts';

/** Brings the answer to the settings page that opened this window, and closes it. False where it stays open. */
export async function answerPopupOpener(code: string, state: string): Promise<boolean> {
  const answer = buildWechatPopupMessage(code, state);
  const opener = window.opener as Window | null;
  const hasOpener = opener !== null && !opener.closed;
  const channel = openChannel(wechatPopupChannelName(state));
  if (!channel && !hasOpener) return false;
  channel?.postMessage(answer);
  if (hasOpener) opener.postMessage(answer, location.origin);
  // A channel that closes at once may lose what was posted.
  await abortableDelay(50);
  channel?.close();
  window.close();
  return window.closed;
}
