/*
 * Runs the feedback host in a browser against the test service, where a check-in earns 10 points.
 * Each test signs in, checks in through the API, and watches the toast or the account text follow.
 * `busy` plays the part of a running recording. Reading the messages back from the API shows which
 * of them still count as unread.
 */
import { service } from '#base/testing/service.ts';
import { renderElement } from '#base/testing/renderElement.ts';
import { MemoryRouter } from 'react-router';
import { beforeEach, expect, onTestFinished, test, vi } from 'vitest';
import { page } from 'vitest/browser';
import { resetSession } from '#transport/session/generation.ts';
import { storeTokens } from '#transport/session/tokens.ts';
import '#ui/styles/styles.css';
import { useAccountGrowth } from '../accountGrowth.ts';
import { growthApi } from '../api.ts';
import { GrowthFeedbackHost } from './GrowthFeedbackHost.tsx';

const notice = page.getByRole('status');
function Account() {
  const growth = useAccountGrowth(1);
  return <p>Account: {growth?.totalXp}</p>;
}

const show = (busy: boolean) =>
  renderElement(
    <MemoryRouter>
      <Account />
      <GrowthFeedbackHost userId={1} busy={busy} />
    </MemoryRouter>,
  );

beforeEach(resetSession);

test('hides the toast during a recording, and shows it again afterwards until the user closes it', async () => {
  storeTokens(await service.signIn());
  await growthApi.checkIn();
  show(false);
  await expect.element(notice).toHaveTextContent('+10 XP');
  show(true);
  await expect.element(notice).not.toBeInTheDocument();
  // Hiding the toast must leave the message unread, because it has to come back after the
  // recording.
  expect(await growthApi.listGrowthFeedback()).toHaveLength(1);
  show(false);
  await notice.getByRole('button', { name: 'Close' }).click();
  await expect.element(notice).not.toBeInTheDocument();
  await expect.poll(() => growthApi.listGrowthFeedback()).toEqual([]);
});

test('closes the toast after seven seconds, not counting the time while the page is hidden', async () => {
  storeTokens(await service.signIn('new@example.com'));
  await growthApi.checkIn();
  // Fake the interval functions alone. `setTimeout` stays real, so code that waits with it, such
  // as `pollFeedback`, goes on working.
  vi.useFakeTimers({ toFake: ['setInterval', 'clearInterval'] });
  onTestFinished(() => void vi.useRealTimers());
  show(false);
  await expect.element(notice).toBeVisible();
  const hidden = vi.spyOn(document, 'hidden', 'get').mockReturnValue(true);
  vi.advanceTimersByTime(60_000);
  expect(await growthApi.listGrowthFeedback()).toHaveLength(1);
  hidden.mockRestore();
  // These 6 seconds and the 1 below make up the full seven, so the 60 hidden seconds have used up
  // nothing.
  vi.advanceTimersByTime(6000);
  await expect.element(notice).toBeVisible();
  vi.advanceTimersByTime(1000);
  await expect.element(notice).not.toBeInTheDocument();
});

test('updates the points in the account after a check-in', async () => {
  storeTokens(await service.signIn('maud@example.com'));
  show(true);
  // The digit in the pattern makes the test wait until the total has loaded.
  const account = page.getByText(/^Account: \d/);
  await expect.element(account).toBeVisible();
  const before = Number(account.element().textContent.split(' ')[1]);
  await growthApi.checkIn();
  show(false);
  await expect.element(account).toHaveTextContent(`Account: ${before + 10}`);
});
