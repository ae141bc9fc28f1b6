import {
  isWechatPopupMessage,
  wechatPopupChannelName,
  type WechatPopupMessage,
} from '#features/account/externalSignIn/wechatPopup.ts';

const width = 480;
const height = 720;

function centred(): string {
  const left = Math.max(0, window.screenX + Math.round((window.outerWidth - width) / 2));
  const top = Math.max(0, window.screenY + Math.round((window.outerHeight - height) / 2));
  return `popup=yes,width=${width},height=${height},left=${left},top=${top}`;
}

interface WechatPopup {
  /** Resolves to the first message from the popup, or to undefined once the popup is closed. */
  answer: Promise<WechatPopupMessage | undefined>;
  close(): void;
}

/**
 * Opens WeChat's authorization page in a popup. Returns undefined if the browser blocks the popup, so call this
 * function in a click handler.
 */
export function openWechatPopup(url: string, state: string): WechatPopup | undefined {
  const popup = window.open('', 'vorlane-wechat-bind', centred());
  if (!popup) return undefined;
  let resolveAnswer!: (answer?: WechatPopupMessage) => void;
  const answer = new Promise<WechatPopupMessage | undefined>(
    (resolve) => (resolveAnswer = resolve),
  );
  const listening = new AbortController();
  const handleMessage = ({ data }: MessageEvent) =>
    isWechatPopupMessage(data) && resolveAnswer(data);

  window.addEventListener(
    'message',
    (event) => event.origin === location.origin && event.source === popup && handleMessage(event),
    { signal: listening.signal },
  );
  try {
    const channel = new BroadcastChannel(wechatPopupChannelName(state));
    channel.addEventListener('message', handleMessage);
    listening.signal.addEventListener('abort', () => channel.close());
    // The popup shows pages of other sites. Without `opener`, they can't access this window.
    popup.opener = null;
  } catch {
    // The browser may lack `BroadcastChannel`, or `opener` can't be changed while the popup shows WeChat's page. The
    // popup then sends its message through `opener`.
  }
  const watch = setInterval(() => popup.closed && close(), 500);

  function close(): void {
    clearInterval(watch);
    listening.abort();
    resolveAnswer();
    popup!.close();
  }

  popup.location.replace(url);
  popup.focus();
  return { answer, close };
}
