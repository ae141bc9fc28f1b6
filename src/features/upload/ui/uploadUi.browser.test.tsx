/*
 * Runs the recovery notice and the queue popover in a real browser against a test service. Most
 * tests first leave a recording on the device or in the desktop queue, then render one of the two
 * and act as the user would. Results are read from the screen, from the moments the service lists,
 * or from what the device still holds. Each test starts with a reset service, a new sign-in and an
 * empty device.
 */
import { service } from '#base/testing/service.ts';
import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { page, userEvent } from 'vitest/browser';
import { keepToasts } from '#base/testing/keepToasts.ts';
import { renderElement } from '#base/testing/renderElement.ts';
import { momentsApi } from '#models/moments/api.ts';
import { resetSession } from '#transport/session/generation.ts';
import { accessTokenUserId, storeTokens } from '#transport/session/tokens.ts';
import { ToastProvider } from '#ui/toast/ToastProvider.tsx';
import { useRecordingUploadJobStore } from '../desktop/uploadJobStore.ts';
import { keepInMemory } from '../copies/copyCache.ts';
import { recordings } from '../copies/copyStore.ts';
import { keepFile } from '../copies/keepFile.ts';
import { beginPeriod } from '../copies/period.ts';
import type { Copy } from '../copies/copy.ts';
import { clearDevice, heldHere } from '../copies/testDevice.ts';
import { runningDeliveries } from '../sending/schedule.ts';
import { RecordingUploadQueuePopover } from './RecordingUploadQueuePopover.tsx';
import { RecordingUploadRecoveryNotice } from './RecordingUploadRecoveryNotice.tsx';

const button = (name: string | RegExp) => page.getByRole('button', { name });

/** Stores a recording whose upload has failed. */
async function leaveBehind(title: string, noted: Partial<Copy> = { error: 'Refused' }) {
  // The title becomes both the file name and the name of the moment, so a test can find the
  // recording in the menu and on the service.
  const { localId } = await keepFile({
    ownerId: accessTokenUserId()!,
    file: new File(['every second counts'], `${title}.webm`, { type: 'audio/webm' }),
    durationSec: 2,
    fallbackMoment: { title, occurredAt: '2026-03-05T10:00:00Z' },
  });
  // The noted fields replace the default as a whole, so a caller that passes only waitingSince
  // leaves no error on the copy.
  await recordings.change(localId, () => noted);
}
/** Adds a file to the queue of the desktop application. */
const enqueue = (title: string) =>
  useRecordingUploadJobStore.getState().enqueue(new File(['one'], `${title}.webm`), {
    ownerId: accessTokenUserId()!,
    title,
    occurredAt: '2026-03-05T10:00:00Z',
    idempotencyKey: title,
  });
/**
 * Asks the service instead of the page, so a title here proves that the upload has arrived.
 */
const titles = async () => (await momentsApi.listMoments()).moments.map(({ title }) => title);

beforeEach(async () => {
  await service.reset();
  // Has to come before anything that reads accessTokenUserId(), such as beginPeriod() below and
  // the helpers above.
  storeTokens(await service.signIn('new@example.com'));
  resetSession();
  await clearDevice();
  beginPeriod(accessTokenUserId()!);
});
afterEach(async () => {
  // One test replaces the interval functions, and the next tests need the real ones.
  vi.useRealTimers();
  // An upload that is still running would fail when the next test signs in.
  await expect.poll(() => runningDeliveries().size).toBe(0);
});

test('uploads all failed recordings when the user presses "Retry" in the notice, and then hides the notice', async () => {
  keepToasts();
  await Promise.all([leaveBehind('First talk'), leaveBehind('Second talk')]);
  renderElement(
    <ToastProvider>
      <RecordingUploadRecoveryNotice />
    </ToastProvider>,
  );
  // Both recordings have to be counted before the click, because a retry takes only those the
  // notice knows by then.
  await expect.element(page.getByText('Recordings not uploaded yet: 2')).toBeVisible();
  await button('Retry').click();
  await expect.poll(titles).toEqual(expect.arrayContaining(['First talk', 'Second talk']));
  // The download button is on the card whatever the activity, so its absence shows that the card
  // is gone.
  await expect.element(button('Download recording')).not.toBeInTheDocument();
});

test('shows a failed recording until it has been uploaded again', async () => {
  keepToasts();
  await leaveBehind('Long talk');
  renderElement(
    <ToastProvider>
      <RecordingUploadRecoveryNotice />
    </ToastProvider>,
  );
  const initiate = 'POST /moment-assets/uploads:initiate';
  // Holds the first request of the upload back, so that the "Uploading" state lasts long enough to
  // be seen.
  await service.hold(initiate);
  await button('Retry').click();
  // Makes sure the request has reached the service before the button is checked and the request is
  // released.
  await vi.waitUntil(async () => (await service.requests()).some(({ call }) => call === initiate));
  await expect.element(button('Uploading')).toBeVisible();
  await service.release();
  await expect.element(button('Uploading')).not.toBeInTheDocument();
  expect(await titles()).toContain('Long talk');
});

test('shows a notice after a recording has waited for a minute, even if the browser is online', async () => {
  keepToasts();
  // Two seconds short of a minute, so the notice comes up soon after rendering and the test
  // doesn't have to wait for a whole minute.
  await leaveBehind('Patient talk', { waitingSince: Date.now() - 58_000 });
  renderElement(
    <ToastProvider>
      <RecordingUploadRecoveryNotice />
    </ToastProvider>,
  );
  await expect.element(page.getByText(/^Connection problem/)).toBeVisible();
  await button('Retry').click();
  await expect.poll(titles).toContain('Patient talk');
});

test('shows failed uploads of the desktop application in the notice, too', async () => {
  keepToasts();
  // Makes the first attempt fail, so that the notice has something to retry.
  await service.script('POST /moment-assets/uploads:initiate', { status: 400 });
  await enqueue('Refused once');
  renderElement(
    <ToastProvider>
      <RecordingUploadRecoveryNotice />
    </ToastProvider>,
  );
  await button('Retry').click();
  await expect.poll(titles).toContain('Refused once');
});

test('hides the notice after a while, but not before an upload has ended', async () => {
  // Only the interval functions are replaced, so timeouts still run in real time while the test
  // moves the card's clock.
  vi.useFakeTimers({ toFake: ['setInterval', 'clearInterval'] });
  await leaveBehind('Whole');
  const { localId } = (await recordings.getAll())[0]!;
  // Marks the copy as being sent without a real request, so the test itself decides when the
  // upload ends.
  keepInMemory(localId, { isSendingFile: true });
  renderElement(<RecordingUploadRecoveryNotice />);
  await expect.element(button('Uploading')).toBeVisible();
  // This is the card's full reading time, but it must not count while the upload is undecided.
  vi.advanceTimersByTime(8000);
  keepInMemory(localId, { isSendingFile: undefined });
  // Proves that the card has outlived the first eight seconds, and waits for it to show the failed
  // state before the clock moves on.
  await expect.element(button('Retry')).toBeVisible();
  vi.advanceTimersByTime(8000);
  await expect.element(button('Retry')).not.toBeInTheDocument();
});

test('lists waiting recordings, and deletes one only after the user has confirmed', async () => {
  await leaveBehind('Old talk');
  renderElement(
    <ToastProvider>
      <RecordingUploadQueuePopover />
    </ToastProvider>,
  );
  await button('Uploads: 1 waiting').click();
  await expect.element(page.getByText('Old talk.webm')).toBeVisible();
  await button('Delete').click();
  await expect.element(page.getByRole('dialog')).toBeVisible();
  // Escape cancels the dialog, so the copy must still be there.
  await userEvent.keyboard('{Escape}');
  expect(await recordings.getAll()).toHaveLength(1);

  // The menu has closed when the dialog opened, so it has to be opened again.
  await button('Uploads: 1 waiting').click();
  await button('Delete').click();
  // Looks inside the dialog, because the button in the row has the same name.
  await page.getByRole('dialog').getByRole('button', { name: 'Delete' }).click();
  await expect.element(button('Uploads: nothing waiting')).toBeVisible();
  // The page may show an empty queue before the device has dropped the data, so this is polled
  // separately.
  await expect.poll(heldHere).toEqual([]);
});

test('shows why an upload waits', async () => {
  // The code for a rate limit has to lead to a text about waiting for a turn, not to a general
  // error.
  const full = { commonCode: 'COMMON_ERROR_CODE_RATE_LIMITED' };
  await service.script('POST /moment-assets/uploads:initiate', { status: 400, body: full }, 9);
  await enqueue('One of many');
  renderElement(
    <ToastProvider>
      <RecordingUploadQueuePopover />
    </ToastProvider>,
  );
  await button('Uploads: 1 waiting').click();
  await expect.element(page.getByText('This one waits for its turn')).toBeVisible();
});
