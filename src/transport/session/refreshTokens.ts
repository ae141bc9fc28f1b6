import { heldLocks, holdLock } from '#base/locks.ts';
import { openChannel } from '#base/openChannel.ts';
import { storedText } from '#base/stored.ts';
import { withSoftTimeout } from '#base/withSoftTimeout.ts';
import { sessionGuard } from './generation.ts';

// `index.html` reads this key, too.
const key = 'vorlane.refresh_token';

function storedToken(storage: () => Storage) {
  const { read, write, remove } = storedText(key, storage);
  return {
    read,
    write(token: string): void {
      write(token);
      // If the storage is full, the old token is still there. Sending it again would end the session, so remove it.
      if (read() !== token) remove();
    },
    remove,
  };
}

/** The refresh token of a user who stays signed in. All windows share it. */
export const lastingToken = storedToken(() => window.localStorage);

const own = storedToken(() => window.sessionStorage);
/** The id of the user to whom the window's own token belongs. Other windows may belong to other users. */
export const windowUser = storedText('vorlane.window_user', () => window.sessionStorage);

/**
 * The last token that this page has received itself. A token that an earlier page has stored may be outdated, because
 * other windows may have renewed it since.
 */
let receivedToken: string | undefined;

const windows = openChannel(key);

windows?.addEventListener('message', ({ data: { isWanted, userId, spent, next } }) => {
  const token = own.read();
  if (!token) return;
  const isUserWanted = isWanted && (!userId || userId === windowUser.read());
  if (isUserWanted && token === receivedToken) windows.postMessage({ offered: token });
  if (token !== spent) return;
  if (next) windowToken.write(next);
  else own.remove();
});

/** The refresh token of a user who doesn't stay signed in. Each window has its own copy, and loses it when it is closed. */
export const windowToken = {
  read: own.read,
  write(token: string): void {
    own.write(token);
    // Hold the lock until the page is closed.
    if (!receivedToken) void holdLock(key);
    receivedToken = token;
  },
  remove: own.remove,
  /**
   * Replaces the used token in all windows that have it, because a token works only once. Without `next`, removes the
   * used token.
   */
  renew(next?: string): void {
    const spent = own.read();
    if (next) windowToken.write(next);
    else own.remove();
    windows?.postMessage({ spent, next });
  },
};

/** How long to wait for other windows. On a busy device, they may take half a second to respond. */
const answerWaitMs = 1000;

/**
 * Takes over the newest token of the other windows, if their user doesn't stay signed in. A window that already has a
 * token accepts only one of the same user.
 */
export async function joinOtherWindows(): Promise<void> {
  const isSameSession = sessionGuard();
  // A window that has received a token holds this lock. Without such a window, nobody would respond.
  if (!(await heldLocks()).includes(key)) return;
  const before = own.read();
  const others = openChannel(key);
  const answer = new Promise<string>((resolve) => {
    others?.addEventListener('message', ({ data: { offered } }) => {
      if (offered) resolve(offered);
    });
  });
  others?.postMessage({ isWanted: true, userId: before && windowUser.read() });
  const offered = await withSoftTimeout(answer, answerWaitMs);
  others?.close();
  // During the wait, the user may have signed in in this window, or another window may have renewed the token.
  if (offered && isSameSession() && own.read() === before) windowToken.write(offered);
}
