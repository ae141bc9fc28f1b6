import { flushSync } from 'react-dom';
import { afterEach, expect, test, vi } from 'vitest';
import { draw } from '#base/testing/draw.ts';
import { page } from 'vitest/browser';
import { LoadFailedView } from './LoadFailedView.tsx';

afterEach(() => {
  vi.restoreAllMocks();
});

function setOnline(online: boolean) {
  vi.spyOn(navigator, 'onLine', 'get').mockReturnValue(online);
  flushSync(() => window.dispatchEvent(new Event(online ? 'online' : 'offline')));
}

test('a failed load is tried again once when the connection returns', async () => {
  const onRetry = vi.fn(() => Promise.reject(new Error('still failing')));
  draw(<LoadFailedView onRetry={onRetry} />);
  setOnline(false);
  await expect.element(page.getByRole('button')).toHaveAttribute('data-kind', 'offline');
  expect(onRetry).not.toHaveBeenCalled();
  setOnline(true);
  await expect.element(page.getByRole('button')).toHaveAttribute('data-kind', 'load-failed');
  expect(onRetry).toHaveBeenCalledTimes(1);
});

test('a retry takes no second press until it has settled', async () => {
  let fail = () => {};
  const onRetry = vi.fn(() => new Promise((_, reject) => (fail = () => reject(new Error()))));
  draw(<LoadFailedView onRetry={onRetry} />);
  const view = page.getByRole('button');
  await view.click();
  await expect.element(view).toHaveAttribute('aria-busy', 'true');
  await view.click({ force: true });
  expect(onRetry).toHaveBeenCalledTimes(1);
  fail();
  await expect.element(view).toHaveAttribute('aria-busy', 'false');
  await view.click();
  expect(onRetry).toHaveBeenCalledTimes(2);
});

test('what is gone cannot be tried again', async () => {
  const cause = { response: { status: 404 } };
  draw(<LoadFailedView cause={cause} onRetry={() => {}} />);
  await expect.element(page.getByRole('status')).toHaveAttribute('data-kind', 'not-found');
  await expect.element(page.getByRole('button')).not.toBeInTheDocument();
});
