import { service } from '#base/testing/service.ts';
import { draw } from '#base/testing/draw.ts';
import { MemoryRouter } from 'react-router';
import { expect, onTestFinished, test, vi } from 'vitest';
import { page } from 'vitest/browser';
import { storeTokens } from '#transport/session/tokens.ts';
import '#ui/styles/styles.css';
import { growthApi } from '../api.ts';
import { GrowthFeedbackHost } from './GrowthFeedbackHost.tsx';

const notice = page.getByRole('status');
const show = (busy: boolean) =>
  draw(
    <MemoryRouter>
      <GrowthFeedbackHost userId={1} busy={busy} />
    </MemoryRouter>,
  );

test('what was earned waits for the end of a recording, and is told once', async () => {
  storeTokens(await service.signIn());
  await growthApi.checkIn();
  show(false);
  await expect.element(notice).toHaveTextContent('+10 XP');
  show(true);
  await expect.element(notice).not.toBeInTheDocument();
  expect(await growthApi.listGrowthFeedback()).toHaveLength(1);
  show(false);
  await notice.getByRole('button', { name: 'Close' }).click();
  await expect.element(notice).not.toBeInTheDocument();
  await expect.poll(() => growthApi.listGrowthFeedback()).toEqual([]);
});

test('it stays for seven seconds, of which none counts while nobody sees the page', async () => {
  storeTokens(await service.signIn('new@example.com'));
  await growthApi.checkIn();
  vi.useFakeTimers({ toFake: ['setInterval', 'clearInterval'] });
  onTestFinished(() => void vi.useRealTimers());
  show(false);
  await expect.element(notice).toBeVisible();
  const hidden = vi.spyOn(document, 'hidden', 'get').mockReturnValue(true);
  vi.advanceTimersByTime(60_000);
  expect(await growthApi.listGrowthFeedback()).toHaveLength(1);
  hidden.mockRestore();
  vi.advanceTimersByTime(6000);
  await expect.element(notice).toBeVisible();
  vi.advanceTimersByTime(1000);
  await expect.element(notice).not.toBeInTheDocument();
});
