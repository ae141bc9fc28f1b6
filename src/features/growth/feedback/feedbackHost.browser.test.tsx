import { service } from '#base/testing/service.ts';
import { draw } from '#base/testing/draw.ts';
import { MemoryRouter } from 'react-router';
import { expect, test } from 'vitest';
import { page } from 'vitest/browser';
import { storeTokens } from '#transport/session/tokens.ts';
import '#ui/styles/styles.css';
import { growthApi } from '../api.ts';
import { GrowthFeedbackHost } from './GrowthFeedbackHost.tsx';

test('what was earned waits for the end of a recording, and is told once', async () => {
  storeTokens(await service.signIn());
  await growthApi.checkIn();
  const show = (busy: boolean) =>
    draw(
      <MemoryRouter>
        <GrowthFeedbackHost userId={1} busy={busy} />
      </MemoryRouter>,
    );
  show(false);
  const notice = page.getByRole('status');
  await expect.element(notice).toHaveTextContent('+10 XP');
  show(true);
  await expect.element(notice).not.toBeInTheDocument();
  expect(await growthApi.listGrowthFeedback()).toHaveLength(1);
  show(false);
  await notice.getByRole('button', { name: 'Close' }).click();
  await expect.element(notice).not.toBeInTheDocument();
  await expect.poll(() => growthApi.listGrowthFeedback()).toEqual([]);
});
