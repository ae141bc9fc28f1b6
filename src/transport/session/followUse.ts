import { openChannel } from '#base/openChannel.ts';
import { windowUser, windowSessionChannel } from './windowSession.ts';
import { lastingToken } from './lastingToken.ts';
import { windowToken } from './windowToken.ts';

/** Stores that the user of this window was the last to use the device. */
function noteUser(): void {
  const userId = windowToken.owner();
  if (userId === undefined) return;
  const storedUserId = windowUser.read();
  if (!windowToken.read()) {
    if (storedUserId) windowUser.remove();
  } else if (storedUserId !== String(userId)) windowUser.write(String(userId));
  lastingToken.markAsLatest(userId);
}

/** Stores who used the device last, because a new window belongs to this user. Returns a function that stops this. */
export function followUse(): () => void {
  // Don't wait for the first key or click, because a user who has just signed in may open another window at once.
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
  /**
   * Removes the stored id of this user when the window closes. Otherwise, a new window would wait for a session that no
   * open window has. If the user has another open window, that window stores the id again.
   */
  function leave(): void {
    const previousUserId = String(windowToken.owner());
    if (windowUser.read() !== previousUserId) return;
    windowUser.remove();
    windows?.postMessage({ left: previousUserId });
  }
  window.addEventListener('pagehide', leave, { signal });
  return () => {
    ended.abort();
    windows?.close();
    windowUser.remove();
  };
}
