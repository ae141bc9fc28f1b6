import { openChannel } from '#base/openChannel.ts';
import { windowUser, windowSessionChannel } from './windowSession.ts';
import { lastingToken } from './lastingToken.ts';
import { windowToken } from './windowToken.ts';

/** Somebody is at this window. */
function noteUser(): void {
  const userId = windowToken.owner();
  if (userId === undefined) return;
  const noted = windowUser.read();
  if (!windowToken.read()) {
    if (noted) windowUser.remove();
  } else if (noted !== String(userId)) windowUser.write(String(userId));
  lastingToken.bringForward(userId);
}

/**
 * Where several people are signed in, a new window belongs to whoever was at the device last: it may be a link of theirs.
 * Returns what ends it.
 */
export function followUse(): () => void {
  // Who has just signed in may go on in another window at once.
  if (document.hasFocus()) noteUser();
  const ended = new AbortController();
  const { signal } = ended;
  for (const event of ['pointerdown', 'keydown'])
    window.addEventListener(event, noteUser, { capture: true, signal });

  const windows = openChannel(windowSessionChannel);
  windows?.addEventListener('message', ({ data: { wanted, left } }) => {
    const [token, userId] = [windowToken.read(), windowToken.owner()];
    if (!token || userId === undefined) return;
    if (userId === wanted) windows.postMessage({ session: { token, userId } });
    if (String(userId) === left) windowUser.write(left);
  });
  /** It may have been the last window of the guest, for whom the next start would wait. Another one notes them again. */
  function leave(): void {
    const left = String(windowToken.owner());
    if (windowUser.read() !== left) return;
    windowUser.remove();
    windows?.postMessage({ left });
  }
  window.addEventListener('pagehide', leave, { signal });
  return () => {
    ended.abort();
    windows?.close();
    windowUser.remove();
  };
}
