import { openChannel } from '#base/openChannel.ts';
import { guest, guestChannel } from './guest.ts';
import { lastingToken } from './lastingToken.ts';
import { windowToken } from './windowToken.ts';

/** Somebody is at this window. */
function noteUser(): void {
  const userId = windowToken.owner();
  if (userId === undefined) return;
  const noted = guest.read();
  if (!windowToken.read()) {
    if (noted) guest.remove();
  } else if (noted !== String(userId)) guest.write(String(userId));
  lastingToken.bringForward(userId);
}

/**
 * Where several people are signed in, a new window belongs to whoever was at the device last: it may be a link of theirs.
 * Returns what ends it.
 */
export function followUse(): () => void {
  const ended = new AbortController();
  const { signal } = ended;
  for (const event of ['pointerdown', 'keydown'])
    window.addEventListener(event, noteUser, { capture: true, signal });
  // Their windows may all be closed by the next start. Whoever is still at one is noted again.
  window.addEventListener('pagehide', guest.remove, { signal });

  const windows = openChannel(guestChannel);
  windows?.addEventListener('message', ({ data: { wanted } }) => {
    const [token, userId] = [windowToken.read(), windowToken.owner()];
    if (token && userId === wanted) windows.postMessage({ session: { token, userId } });
  });
  return () => {
    ended.abort();
    windows?.close();
    guest.remove();
  };
}
