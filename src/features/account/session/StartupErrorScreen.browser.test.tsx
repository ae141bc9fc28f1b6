import { createRoot } from 'react-dom/client';
import { afterEach, expect, test, vi } from 'vitest';
import { page } from 'vitest/browser';
import { firstTexts } from '#texts/languages.ts';
import { StartupErrorScreen } from './StartupErrorScreen.tsx';

afterEach(() => vi.useRealTimers());

test('a start that takes long says so, and offers another one', async () => {
  await firstTexts;
  vi.useFakeTimers({ toFake: ['setTimeout'] });
  const root = createRoot(document.body.appendChild(document.createElement('div')));
  root.render(<StartupErrorScreen />);
  await expect.element(page.getByRole('status', { name: 'Loading' })).toBeVisible();
  expect(page.getByRole('alert').query()).toBeNull();
  vi.advanceTimersByTime(6000);
  await expect.element(page.getByRole('alert')).toHaveTextContent('took too long');
  await expect.element(page.getByRole('button', { name: 'Retry' })).toBeVisible();
  root.unmount();
});
