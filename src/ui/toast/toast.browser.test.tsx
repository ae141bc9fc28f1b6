/*
 * Tests toasts in a real browser, from replacement and time limits to swipes, focus, placement and
 * saving. Before each test, two nested providers are rendered, and effects inside them put the
 * functions of the hooks into `given`, so that a test can raise toasts from outside React.
 * Intervals are faked, so a toast's time runs only when a test advances it. `setTimeout` stays
 * real, so a dismissed toast still fades out and disappears by itself.
 */
import { Activity, useEffect } from 'react';
import { afterEach, beforeEach, expect, onTestFinished, test, vi } from 'vitest';
import { renderElement } from '#base/testing/renderElement.ts';
import { page, userEvent } from 'vitest/browser';
import { resetSession } from '#transport/session/generation.ts';
import { FloatingSheet } from '#ui/sheet/FloatingSheet.tsx';
import '#ui/styles/styles.css';
import { ToastProvider } from './ToastProvider.tsx';
import { setFrameMounted } from './toastPlace.ts';
import { TraceIdChip } from './TraceIdChip.tsx';
import { useErrorToast, type ReportFailure } from './useErrorToast.ts';
import { useSaving, type Save } from './useSaving.ts';
import { useToast, type ShowToast } from './useToast.ts';

/**
 * Empty until the effects below have run. A test that renders another `Page` overwrites `show`,
 * `report` and `save`, so that they act on the provider around that page.
 */
const given = {} as {
  show: ShowToast;
  report: ReportFailure;
  showBehind: ShowToast;
  save: Save;
};
function Page() {
  const { saving, save } = useSaving();
  const toasts = { show: useToast(), report: useErrorToast(), save };
  // Has no dependency list, so it runs after every render and `given` holds the latest functions.
  useEffect(() => void Object.assign(given, toasts));
  // Makes `saving` visible to the save test, which looks for the progress bar.
  if (saving) return <progress />;
  return <TraceIdChip traceId="4f2a9c1be77d4f2a9c1be77d4f2a9c1b" />;
}

/**
 * Sits in the outer provider only, so its toasts go into a different list from those of `Page`.
 */
function PageBehind() {
  const showBehind = useToast();
  useEffect(() => void Object.assign(given, { showBehind }));
  return null;
}

beforeEach(() => {
  // Control the timers, so that no toast disappears too early on a busy machine.
  vi.useFakeTimers({ toFake: ['setInterval', 'clearInterval'] });
  renderElement(
    <ToastProvider>
      <PageBehind />
      <ToastProvider>
        <Page />
      </ToastProvider>
    </ToastProvider>,
  );
});
afterEach(() => void vi.useRealTimers());

const text = (message: string) => page.getByText(message, { exact: true });

test('replaces the last toast of the same provider, but never a persistent one, and no error with “Saving…”', async () => {
  given.showBehind('Behind', 'info');
  given.show('Kept', 'warning', { persistent: true });
  given.show('First', 'error');
  await expect.element(page.getByRole('alert')).toHaveTextContent('First');
  // A loading toast replaces nothing and goes in front of toasts that aren't persistent. The list
  // is now Kept, Saving…, First, and only the last one is visible.
  given.show('Saving…', 'loading');
  await expect.element(text('Saving…')).not.toBeVisible();
  await expect.element(text('First')).toBeVisible();
  // Dismisses both Saving… and First, as neither is persistent. Once they have faded out, the list
  // is Kept, Second.
  const dismiss = given.show('Second', 'success');
  await expect.element(page.getByRole('status').filter({ hasText: 'Second' })).toBeVisible();
  await expect.element(text('First')).not.toBeInTheDocument();
  // Each provider has its own list, so nothing above has replaced this toast.
  await expect.element(text('Behind')).toBeVisible();
  // A persistent toast waits behind a passing one: the list becomes Kept, Kept later, Second.
  // Dismissing Second then uncovers Kept later.
  given.show('Kept later', 'warning', { persistent: true });
  await expect.element(text('Second')).toBeVisible();
  await expect.element(text('Kept later')).not.toBeVisible();
  dismiss();
  await expect.element(text('Second')).not.toBeInTheDocument();
  await expect.element(text('Kept later')).toBeVisible();
});

test.each([
  { persistent: false, outcome: 'fails', stays: false },
  { persistent: true, outcome: 'fails', stays: true },
  { persistent: true, outcome: 'works', stays: false },
])(
  'handles an action that $outcome on a toast with persistent $persistent',
  async ({ persistent, outcome, stays }) => {
    // Replaced when the action starts, so that the test decides when the action ends and can look
    // at the button before that.
    let settle = () => {};
    const onClick = vi.fn(
      () =>
        new Promise<void>((resolve, reject) => {
          settle = outcome === 'works' ? resolve : reject;
        }),
    );
    given.show('Moved', 'success', { persistent, action: { label: 'Undo', onClick } });
    const undo = page.getByRole('button', { name: 'Undo' });
    // The second click comes while the first action is still pending, so it must not start another
    // one.
    await userEvent.dblClick(undo);
    expect(onClick).toHaveBeenCalledOnce();
    await expect.element(undo).toBeDisabled();
    settle();
    // After a failure, a persistent toast offers its action again. In the other cases `run`
    // dismisses the toast.
    if (stays) await expect.element(undo).toBeEnabled();
    else await expect.element(undo).not.toBeInTheDocument();
  },
);

test('shows the message of an error or a given one, and lets the user copy the diagnostics', async () => {
  const write = vi.spyOn(navigator.clipboard, 'writeText').mockResolvedValue();
  // The given message replaces that of the error, whose own text must still be in the diagnostics.
  given.report(new Error('socket closed'), { message: 'Could not save' });
  await expect.element(page.getByRole('alert')).toHaveTextContent('Could not save');
  await userEvent.click(document.querySelector('.vl-toast__diag')!);
  expect(write.mock.lastCall![0]).toContain('socket closed');
  // Without a failure there are no diagnostics, so the copy button must be missing.
  given.report(undefined, { fallback: 'Nothing to show' });
  // The earlier alert may still be fading out, so take the last one.
  await expect.element(page.getByRole('alert').last()).toHaveTextContent('Nothing to show');
  await expect.element(text('Could not save')).not.toBeInTheDocument();
  expect(document.querySelector('.vl-toast__diag')).toBeNull();
});

test('removes a toast after some time, but not while the user is using it', async () => {
  given.show('Saved', 'success', { action: { label: 'Undo', onClick: vi.fn() } });
  const undo = page.getByRole('button', { name: 'Undo' });
  // Alt+T focuses the toast itself, and Tab then moves on to its first button.
  await userEvent.keyboard('{Alt>}t{/Alt}{Tab}');
  await expect.element(undo).toHaveFocus();
  // A toast with an action is due after 8000 ms. The interval fires, but the focused button keeps
  // the toast, which gets its next chance 8000 ms later.
  vi.advanceTimersByTime(8000);
  await expect.element(undo).toBeVisible();
  // Escape takes the focus out of the toast. The pointer must leave the button as well, because
  // either one alone would keep the toast.
  await userEvent.keyboard('{Escape}');
  await userEvent.unhover(undo);
  vi.advanceTimersByTime(8000);
  await expect.element(undo).not.toBeInTheDocument();
});

test('removes a toast that has appeared under the pointer and got a click', async () => {
  given.show('Not saved', 'error');
  const toast = text('Not saved');
  await userEvent.click(toast);
  // The click leaves the pointer on the text, not on a button, and focus from a mouse click
  // doesn't match `:focus-visible` here. So the toast goes at the 6000 ms of an error.
  vi.advanceTimersByTime(8000);
  await expect.element(toast).not.toBeInTheDocument();
});

test.each([
  'This device has no room to keep all these files. Leave this page open until you have saved them.',
  'この端末には、これらのファイルをすべて保存する空き容量がありません。保存が終わるまで開いておいてください。',
])('leaves slow readers enough time for %s', async (message) => {
  given.show(message, 'info');
  await expect.element(text(message)).toBeVisible();
  // The English text has 96 characters and needs 1000 + 96 × 80 = 8680 ms. The Japanese one has 53
  // at 200 ms each and needs 11600 ms. Both outlast this step, though an info toast has a minimum
  // of only 4000 ms, and both end within the next step.
  vi.advanceTimersByTime(8000);
  // Gives React a frame to render, so that a toast that left too early would be noticed.
  await new Promise(requestAnimationFrame);
  expect(page.getByRole('listitem').element().matches('[data-leaving]')).toBe(false);
  vi.advanceTimersByTime(8000);
  await expect.element(text(message)).not.toBeInTheDocument();
});

// The two distances lie on either side of the 45 pixels that `useSwipeAway` requires.
test.each([
  { way: 20, stays: true },
  { way: 80, stays: false },
])('removes a toast only if a finger pushes it far enough: $way pixels', async ({ way, stays }) => {
  given.show('Saved', 'success');
  const toast = page.getByRole('listitem');
  // The type must not be `mouse`, which the swipe ignores. The events must bubble, because React
  // listens at the root.
  const touch = (type: string, clientX: number) =>
    toast
      .element()
      .dispatchEvent(new PointerEvent(type, { bubbles: true, pointerType: 'touch', clientX }));
  await expect.element(toast).toBeVisible();
  touch('pointerdown', 100);
  touch('pointermove', 100 - way);
  // The hook sets two values, such as `-20px 0px`, and the browser leaves out the zero when the
  // style is read.
  expect((toast.element() as HTMLElement).style.translate).toBe(`${-way}px`);
  touch('pointerup', 100 - way);
  if (stays) await expect.element(toast).toHaveStyle({ translate: 'none' });
  else await expect.element(toast).not.toBeInTheDocument();
});

test('copies the whole trace id after a click on the short one', async () => {
  const write = vi.spyOn(navigator.clipboard, 'writeText').mockResolvedValue();
  await userEvent.click(page.getByText('4f2a9c1b'));
  expect(write).toHaveBeenCalledWith('4f2a9c1be77d4f2a9c1be77d4f2a9c1b');
});

test('keeps a dialog open when the user presses a button in a toast', async () => {
  const undo = vi.fn();
  const closed = vi.fn();
  renderElement(
    <ToastProvider>
      <Page />
      <FloatingSheet open onClose={closed} title="Window" />
    </ToastProvider>,
  );
  // `given.show` now belongs to the provider that also contains the open sheet.
  given.show('Moved', 'success', { action: { label: 'Undo', onClick: undo } });
  await page.getByRole('button', { name: 'Undo' }).click();
  expect(undo).toHaveBeenCalledOnce();
  expect(closed).not.toHaveBeenCalled();
});

test('shows a persistent toast beside the buttons of a dialog, not above them', async () => {
  await page.viewport(1280, 850);
  setFrameMounted(true);
  // The flag is in a store shared by the whole module, so it would otherwise carry over into later
  // tests.
  onTestFinished(() => setFrameMounted(false));
  renderElement(
    <ToastProvider>
      <Page />
      <FloatingSheet open onClose={() => {}} title="Window" />
    </ToastProvider>,
  );
  given.show('Kept', 'warning', { persistent: true });
  const left = () => document.querySelector('.vl-toast')?.getBoundingClientRect().left;
  await expect.poll(left).toBe(20);
  // Neither an error nor persistent, so it keeps the usual place, further right than the 20 pixels
  // of the persistent toast.
  given.show('Passing', 'info', { persistent: false });
  await expect.element(text('Passing')).toBeVisible();
  const passing = text('Passing').element().closest('.vl-toast')!;
  expect(passing.getBoundingClientRect().left).toBeGreaterThan(20);
});

test('shows an error beside the place of a sheet that is hidden during a save', async () => {
  await page.viewport(1280, 850);
  setFrameMounted(true);
  onTestFinished(() => setFrameMounted(false));
  // A hidden `Activity` keeps the elements of its children in the document but doesn't display
  // them.
  const sheet = (mode: 'visible' | 'hidden') => (
    <ToastProvider>
      <Page />
      <Activity mode={mode}>
        <FloatingSheet open onClose={() => {}} title="Window" />
      </Activity>
    </ToastProvider>
  );
  renderElement(sheet('visible'));
  await expect.element(page.getByRole('dialog')).toBeVisible();
  // Hide the sheet before raising the error, because a toast chooses its side once, when it first
  // renders.
  renderElement(sheet('hidden'));
  given.show('Not saved', 'error');
  await expect.element(text('Not saved')).toBeVisible();
  expect(document.querySelector('.vl-toast')!.getBoundingClientRect().left).toBe(20);
});

test('runs only one save at a time, and shows a failure only to the user who saved', async () => {
  // Holds the functions that end the latest call of `work`, so each save must be settled before
  // the next one starts.
  let settle = { resolve: () => {}, reject: () => {} };
  const work = vi.fn(
    () => new Promise<void>((resolve, reject) => void (settle = { resolve, reject })),
  );
  const first = given.save(work, 'Not saved');
  // The refused save never calls `work`, and resolves to false instead of rejecting.
  expect(await given.save(work)).toBe(false);
  expect(work).toHaveBeenCalledOnce();
  await expect.element(page.getByRole('progressbar')).toBeVisible();
  settle.reject();
  expect(await first).toBe(false);
  await expect.element(page.getByRole('alert')).toHaveTextContent('Not saved');
  await expect.element(page.getByRole('progressbar')).not.toBeInTheDocument();

  // Starting this save also closes the toast of the first failure, which is why “Not saved” is
  // gone at the end.
  const second = given.save(work, 'Of another user');
  // The session ends while the work is pending, so its failure must resolve to false without a
  // toast.
  resetSession();
  settle.reject();
  expect(await second).toBe(false);
  // Every save notes the session in which it starts, so one that begins after the reset can
  // succeed.
  const third = given.save(work);
  settle.resolve();
  expect(await third).toBe(true);
  await expect.element(text('Of another user')).not.toBeInTheDocument();
  await expect.element(text('Not saved')).not.toBeInTheDocument();
});
