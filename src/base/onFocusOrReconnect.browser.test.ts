/*
 * Sends synthetic events under a mocked clock, which stands still within each step, so events of
 * one `tell` are 0 ms apart.
 */
import { expect, test, vi } from 'vitest';
import { onFocusOrReconnect } from './onFocusOrReconnect.ts';

const tell = (...types: string[]) =>
  types.forEach((type) =>
    (type === 'visibilitychange' ? document : window).dispatchEvent(new Event(type)),
  );

test('several events of one return call the listener once, and a later reconnect calls it again', () => {
  const now = vi.spyOn(performance, 'now').mockReturnValue(1000);
  const isOnline = vi.spyOn(navigator, 'onLine', 'get').mockReturnValue(true);
  const listener = vi.fn();
  const listening = new AbortController();
  onFocusOrReconnect(listener, listening.signal);
  tell('visibilitychange', 'focus', 'online');
  expect(listener).toHaveBeenCalledTimes(1);
  // `offline` clears the last report, so this `online` counts although the clock still stands at
  // 1000.
  tell('offline', 'online');
  expect(listener).toHaveBeenCalledTimes(2);

  // The network comes back right before its user.
  now.mockReturnValue(30_000);
  tell('online', 'focus', 'visibilitychange');
  // `focus` counts because it follows `online`; `visibilitychange` then follows `focus` and is
  // dropped.
  expect(listener.mock.calls.slice(2)).toEqual([['network'], ['user']]);
  listener.mockClear();

  now.mockReturnValue(60_000);
  isOnline.mockReturnValue(false);
  // Without a network this focus isn't remembered, so the `online` after it calls the listener
  // again.
  tell('focus');
  isOnline.mockReturnValue(true);
  tell('online');
  expect(listener).toHaveBeenCalledTimes(2);

  // The user returns from another device, and this window still has the focus.
  now.mockReturnValue(200_000);
  // The last touch time is 1000, so the first movement ends a pause of 199 seconds. The next two
  // events follow after 0 ms.
  tell('pointermove', 'pointermove', 'keydown');
  expect(listener).toHaveBeenCalledTimes(3);

  listening.abort();
  tell('focus', 'online', 'visibilitychange');
  expect(listener).toHaveBeenCalledTimes(3);
});
