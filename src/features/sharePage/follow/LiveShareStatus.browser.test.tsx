/*
 * Checks that a short loss of the connection doesn't disturb the guest: the recording state stays
 * visible at first, and the notice about connecting replaces it after two seconds. The two cases
 * reach this differently, by a connection that isn't open yet and by a browser that is offline
 * although `connection` still says `connected`.
 */
import { expect, onTestFinished, test, vi } from 'vitest';
import { page } from 'vitest/browser';
import { renderElement } from '#base/testing/renderElement.ts';
import type { SharedLiveView } from '#models/shares/shareLiveProjection.ts';
import { LiveShareStatus } from './LiveShareStatus.tsx';

test.each([
  { connection: 'connecting', onLine: true },
  { connection: 'connected', onLine: false },
] as const)(
  'shows the state of the recording during a short interruption: %o',
  async ({ connection, onLine }) => {
    vi.spyOn(navigator, 'onLine', 'get').mockReturnValue(onLine);
    onTestFinished(() => void vi.restoreAllMocks());
    vi.useFakeTimers({ toFake: ['setTimeout', 'clearTimeout'] });
    onTestFinished(() => void vi.useRealTimers());
    const view = { state: 'recording' } as SharedLiveView;
    renderElement(<LiveShareStatus connection={connection} view={view} onRetry={() => {}} />);
    await expect.element(page.getByText('Recording · Updating live')).toBeVisible();
    // Matches the delay in `LiveShareStatus`; a shorter step would leave the first text in place.
    await vi.advanceTimersByTimeAsync(2000);
    await expect.element(page.getByText('Connecting to live content')).toBeVisible();
  },
);
