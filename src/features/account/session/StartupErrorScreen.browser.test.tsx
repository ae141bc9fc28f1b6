import { afterEach, expect, test, vi } from 'vitest';
import { renderElement } from '#base/testing/renderElement.ts';
import { page } from 'vitest/browser';
import { firstTexts } from '#i18n/languages.ts';
import { StartupErrorScreen } from './StartupErrorScreen.tsx';

afterEach(() => vi.useRealTimers());

test('a start that takes long says so, and offers another one', async () => {
  await firstTexts;
  vi.useFakeTimers({ toFake: ['setTimeout'] });
  renderElement(<StartupErrorScreen />);
  await expect.element(page.getByRole('status', { name: 'Loading' })).toBeVisible();
  expect(page.getByRole('alert').query()).toBeNull();
  vi.advanceTimersByTime(6000);
  await expect.element(page.getByRole('alert')).toHaveTextContent('took too long');
  await expect.element(page.getByRole('button', { name: 'Retry' })).toBeVisible();
});
