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

interface AskedWindow {
  /** The first answer, or nothing once the window is closed. */
  answer: Promise<WechatPopupMessage | undefined>;
  close(): void;
}

/** Lets the user agree at WeChat in a small window. Returns nothing when the browser blocks it: call this inside a click. */
export function askInWindow(url: string, state: string): AskedWindow | undefined {
  const popup = window.open('', 'vorlane-wechat-bind', centred());
  if (!popup) return undefined;
  let settle!: (answer?: WechatPopupMessage) => void;
  const answer = new Promise<WechatPopupMessage | undefined>((resolve) => (settle = resolve));
  const asking = new AbortController();
  const hear = ({ data }: MessageEvent) => isWechatPopupMessage(data) && settle(data);

  window.addEventListener(
    'message',
    (event) => event.origin === location.origin && event.source === popup && hear(event),
    { signal: asking.signal },
  );
  try {
    const channel = new BroadcastChannel(wechatPopupChannelName(state));
    channel.addEventListener('message', hear);
    asking.signal.addEventListener('abort', () => channel.close());
    // Foreign pages come in between: none of them is to reach this one.
    popup.opener = null;
  } catch {
    // Without a channel, or in a window that is still at WeChat from an earlier try, the opener hears the answer.
  }
  const watch = setInterval(() => popup.closed && close(), 500);

  function close(): void {
    clearInterval(watch);
    asking.abort();
    settle();
    popup!.close();
  }

  popup.location.replace(url);
  popup.focus();
  return { answer, close };
}
