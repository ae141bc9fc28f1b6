/*
 * Checks when `PendingDialog` makes `isDialogOpen` return true, with fake timers in place of a
 * real wait of five seconds.
 */
import { expect, onTestFinished, test, vi } from 'vitest';
import { renderElement } from '#base/testing/renderElement.ts';
import { isDialogOpen } from '#ui/environment/isDialogOpen.ts';
import { PendingDialog } from './PendingDialog.tsx';

test('counts a loading dialog as open, but no longer than five seconds, and not if loading fails', () => {
  vi.useFakeTimers({ toFake: ['setTimeout', 'clearTimeout'] });
  onTestFinished(() => void vi.useRealTimers());
  renderElement(<PendingDialog />);
  expect(isDialogOpen()).toBe(true);
  renderElement(<PendingDialog failure={new Error('Gone')} />);
  // This also needs the entry of the first, still loading dialog to be gone.
  expect(isDialogOpen()).toBe(false);
  // Starts a new wait, whose timer fires at exactly 5000 ms.
  renderElement(<PendingDialog />);
  vi.advanceTimersByTime(5000);
  expect(isDialogOpen()).toBe(false);
});
