import { expect, onTestFinished, test, vi } from 'vitest';
import { renderElement } from '#base/testing/renderElement.ts';
import { isDialogOpen } from '#ui/environment/isDialogOpen.ts';
import { PendingDialog } from './PendingDialog.tsx';

test('a window counts as open while it loads, but not for long, and not after a failure', () => {
  vi.useFakeTimers({ toFake: ['setTimeout', 'clearTimeout'] });
  onTestFinished(() => void vi.useRealTimers());
  renderElement(<PendingDialog />);
  expect(isDialogOpen()).toBe(true);
  renderElement(<PendingDialog failure={new Error('Gone')} />);
  expect(isDialogOpen()).toBe(false);
  renderElement(<PendingDialog />);
  vi.advanceTimersByTime(5000);
  expect(isDialogOpen()).toBe(false);
});
