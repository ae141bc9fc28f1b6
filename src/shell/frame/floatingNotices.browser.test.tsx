import { MemoryRouter } from 'react-router';
import { expect, test } from 'vitest';
import { page } from 'vitest/browser';
import { growthApi } from '#features/growth/api.ts';
import { renderElement } from '#base/testing/renderElement.ts';
import { service } from '#base/testing/service.ts';
import { storeTokens } from '#transport/session/tokens.ts';
import '#ui/styles/styles.css';
import { FloatingNotices } from './FloatingNotices.tsx';

test('shows a notice about a reward in the lower half of the screen, where it covers no buttons', async () => {
  storeTokens(await service.signIn());
  await growthApi.checkIn();
  renderElement(
    <MemoryRouter>
      <FloatingNotices userId={1} />
    </MemoryRouter>,
  );
  const news = page.getByRole('status').filter({ hasText: 'XP' });
  await expect.element(news).toBeVisible();
  expect(news.element().getBoundingClientRect().top).toBeGreaterThan(innerHeight / 2);
});
