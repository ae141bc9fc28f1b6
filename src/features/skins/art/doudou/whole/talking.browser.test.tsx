/*
 * Runs the talking avatar in a real browser and counts requests, callbacks and canvases. The first
 * test follows two avatars through failure, retry and stop; the second checks the reduced motion
 * setting.
 */
import { expect, test, vi } from 'vitest';
import { cdp } from 'vitest/browser';
import { renderElement } from '#base/testing/renderElement.ts';
import { DoudouTalkingAvatar } from './DoudouTalkingAvatar.tsx';

test('shows the talking cat while the assistant speaks, even if the first request for the animation failed', async () => {
  const request = vi.spyOn(window, 'fetch');
  // Only the first request gets this answer; later ones reach the real fetch.
  request.mockResolvedValueOnce(new Response(null, { status: 503 }));
  const onReady = vi.fn();
  const onError = vi.fn();
  const show = (playing: boolean) =>
    renderElement(
      [1, 2].map((key) => (
        <DoudouTalkingAvatar key={key} playing={playing} onReady={onReady} onError={onError} />
      )),
    );
  show(true);
  // Both avatars report the failure, although they share one request.
  await expect.poll(() => onError.mock.calls.length).toBe(2);
  expect(onError.mock.calls[0]![0].message).toBe('Mascot animation request failed: 503');

  show(false);
  const place = show(true);
  await expect.poll(() => onReady.mock.calls.length).toBe(2);
  // One failed request and one successful one serve both avatars in both rounds.
  expect(request).toHaveBeenCalledTimes(2);
  expect(place.querySelectorAll('canvas')).toHaveLength(2);
  show(false);
  expect(place.querySelectorAll('canvas')).toHaveLength(0);

  // Stops before loading can finish. The wait gives a late ready call time to arrive, and the
  // count must stay at 2.
  show(true);
  show(false);
  await new Promise((resolve) => setTimeout(resolve, 50));
  expect(onReady).toHaveBeenCalledTimes(2);
});

test('shows a still cat if the user prefers reduced motion', async () => {
  const prefer = (value: string) =>
    cdp().send('Emulation.setEmulatedMedia', {
      features: [{ name: 'prefers-reduced-motion', value }],
    });
  await prefer('reduce');
  // Calls recorded by the first test would otherwise count here.
  const request = vi.spyOn(window, 'fetch').mockClear();
  const place = renderElement(<DoudouTalkingAvatar playing />);
  expect(place.querySelector('img')).toBeTruthy();
  expect(request).not.toHaveBeenCalled();
  await prefer('');
});
