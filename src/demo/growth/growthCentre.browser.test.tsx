/*
 * Renders the growth page and the level carousel in a real browser, with a home loaded once from
 * the test service. The parent's callbacks are mocks, so the tests check what the user sees and
 * which callback a click reaches.
 */
import { service } from '#base/testing/service.ts';
import { renderElement } from '#base/testing/renderElement.ts';
import { MemoryRouter } from 'react-router';
import { beforeAll, expect, test, vi } from 'vitest';
import { page } from 'vitest/browser';
import { growthApi } from '#features/growth/api.ts';
import type { GrowthHome } from '#features/growth/home.ts';
import { storeTokens } from '#transport/session/tokens.ts';
import '#ui/styles/styles.css';
import { GrowthCenterView } from './GrowthCenterView.tsx';
import { LevelBenefitsCarousel } from './LevelBenefitsCarousel.tsx';

let home: GrowthHome;
beforeAll(async () => {
  // The tokens must be stored before the home is requested.
  storeTokens(await service.signIn());
  home = await growthApi.getGrowthHome();
});

/**
 * Shared by the tests and not reset between them. Each `toHaveBeenCalledOnce` therefore counts the
 * calls of the earlier tests too.
 */
const doing = { onRefresh: vi.fn(), onRetry: vi.fn(), onCheckIn: vi.fn(), onClaim: vi.fn() };
const centre = { ...doing, error: '', refreshing: false, action: undefined };
/**
 * An exact name keeps `Lv.1` from also matching `Lv.10`.
 */
const button = (name: string) => page.getByRole('button', { name, exact: true });

test("shows the highest level if the requested level doesn't exist, with a button back to the user's level", async () => {
  renderElement(
    <MemoryRouter>
      <GrowthCenterView {...centre} home={home} platform="web" initialLevel={99} />
    </MemoryRouter>,
  );
  await expect.element(page.getByText('LV.10', { exact: true })).toBeVisible();
  await expect.element(button('Next level')).toBeDisabled();
  await button('Back to level 1').click();
  await expect.element(page.getByText('LV.1', { exact: true })).toBeVisible();
  await button('Check-in calendar').click();
  // Opening the calendar is what asks for the refresh.
  expect(doing.onRefresh).toHaveBeenCalledOnce();
  const calendar = page.getByRole('dialog', { name: 'Check-in calendar' });
  // Searched within the dialog, because the page behind it has a check-in button as well.
  await calendar.getByRole('button', { name: 'Check in' }).click();
  expect(doing.onCheckIn).toHaveBeenCalledOnce();
});

test('disables the check-in after an error, and lets the user retry', async () => {
  renderElement(
    <MemoryRouter>
      <GrowthCenterView {...centre} home={home} platform="h5" error="It rains" />
    </MemoryRouter>,
  );
  // `home` is given along with the error, so the cards are still there.
  await expect.element(button('Check in')).toBeDisabled();
  await button('Retry').click();
  expect(doing.onRetry).toHaveBeenCalledOnce();
});

test('shows the rewards of the selected level', async () => {
  renderElement(<LevelBenefitsCarousel home={home} action={undefined} onClaim={doing.onClaim} />);
  await expect.element(page.getByText('This level has no rewards')).toBeVisible();
  // The arrow to the next level and the button in the strip have the same name, hence `first()`.
  await button('Lv.2').first().click();
  await expect.element(page.getByText('Paper boat')).toBeVisible();
});
