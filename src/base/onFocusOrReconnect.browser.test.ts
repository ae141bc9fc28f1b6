import { expect, test, vi } from 'vitest';
import { onFocusOrReconnect } from './onFocusOrReconnect.ts';

const tell = (...types: string[]) =>
  types.forEach((type) =>
    (type === 'visibilitychange' ? document : window).dispatchEvent(new Event(type)),
  );

test('one return is told once, and the network that comes after it again', () => {
  const now = vi.spyOn(performance, 'now').mockReturnValue(1000);
  const isOnline = vi.spyOn(navigator, 'onLine', 'get').mockReturnValue(true);
  const listener = vi.fn();
  const listening = new AbortController();
  onFocusOrReconnect(listener, listening.signal);
  tell('visibilitychange', 'focus', 'online');
  expect(listener).toHaveBeenCalledTimes(1);
  tell('offline', 'online');
  expect(listener).toHaveBeenCalledTimes(2);

  now.mockReturnValue(60_000);
  isOnline.mockReturnValue(false);
  tell('focus');
  isOnline.mockReturnValue(true);
  tell('online');
  expect(listener).toHaveBeenCalledTimes(4);

  // Whoever was at another device comes back to a window that has kept the keyboard.
  now.mockReturnValue(200_000);
  tell('pointermove', 'pointermove', 'keydown');
  expect(listener).toHaveBeenCalledTimes(5);

  listening.abort();
  tell('focus', 'online', 'visibilitychange');
  expect(listener).toHaveBeenCalledTimes(5);
});
