import { type FunctionComponent, useState } from 'react';
import { page, userEvent } from 'vitest/browser';
import { expect, onTestFinished, test, vi } from 'vitest';
import { renderElement } from '#base/testing/renderElement.ts';
import { isDialogOpen } from '#ui/environment/isDialogOpen.ts';
import { lazyPart } from '#ui/page/lazyPart.tsx';
import { registerPendingDialog } from './registerPendingDialog.ts';
import { PendingDialog } from './PendingDialog.tsx';

const NameWindow: FunctionComponent<{ onClose: () => void }> = () => (
  <dialog open>
    {/* oxlint-disable-next-line jsx-a11y/no-autofocus -- as windows do */}
    <input aria-label="Name" autoFocus />
  </dialog>
);

/** A page with a text field and a button that opens a window, whose code comes when the test says so. */
function drawPage() {
  let load = () => {};
  let fail = (_reason: Error) => {};
  const loaded = new Promise<void>((resolve, reject) => {
    load = resolve;
    fail = reject;
  });
  const Window = lazyPart(
    'test-window',
    async () => {
      await loaded;
      return NameWindow;
    },
    ({ onClose, failure }) => <PendingDialog onClose={onClose} failure={failure} takesKeys />,
  );
  function Page() {
    const [presses, setPresses] = useState(0);
    const [open, setOpen] = useState(false);
    const press = () => {
      setPresses(presses + 1);
      setOpen(true);
    };
    return (
      <>
        <input aria-label="Message" />
        <button onClick={press}>Pressed {presses}</button>
        {open && <Window onClose={() => setOpen(false)} />}
      </>
    );
  }
  renderElement(<Page />);
  page.getByRole('button').element().focus();
  return { load, fail };
}

test('what is typed while a window loads goes into it, and the window counts as open', async () => {
  const { load } = drawPage();
  await userEvent.keyboard('{Enter}');
  expect(isDialogOpen()).toBe(true);
  await userEvent.keyboard('{Enter} Annq{Backspace}a');
  load();
  await expect.element(page.getByLabelText('Name')).toHaveValue(' Anna');
  await userEvent.keyboard(' B');
  await expect.element(page.getByLabelText('Name')).toHaveValue(' Anna B');
  await expect.element(page.getByRole('button')).toHaveTextContent('Pressed 1');
});

test('Escape takes back the wish for a window that still loads, and the keys work as before', async () => {
  const { load } = drawPage();
  await userEvent.keyboard('{Enter}x{Escape}');
  expect(isDialogOpen()).toBe(false);
  load();
  await userEvent.click(page.getByLabelText('Message'));
  await userEvent.keyboard('Hi');
  await expect.element(page.getByLabelText('Message')).toHaveValue('Hi');
  await expect.element(page.getByRole('dialog')).not.toBeInTheDocument();
});

test('what is typed for a window that comes late is in it, and the keys work meanwhile', async () => {
  vi.useFakeTimers({ toFake: ['setTimeout', 'clearTimeout'] });
  onTestFinished(() => void vi.useRealTimers());
  const { load } = drawPage();
  await userEvent.keyboard('{Enter}Anna');
  vi.advanceTimersByTime(5000);
  await userEvent.keyboard('{Tab}');
  expect(document.activeElement).not.toBe(page.getByRole('button').element());
  vi.useRealTimers();
  load();
  await expect.element(page.getByLabelText('Name')).toHaveValue('Anna');
});

test('what was typed long ago for a window that fails to come is not written into something else', async () => {
  vi.useFakeTimers({ toFake: ['setTimeout', 'clearTimeout'] });
  onTestFinished(() => void vi.useRealTimers());
  const { fail } = drawPage();
  await userEvent.keyboard('{Enter}Anna');
  vi.advanceTimersByTime(5000);
  const field = page.getByRole('textbox', { name: 'Message' });
  await userEvent.click(field);
  await userEvent.keyboard('Hi');
  fail(new Error('Gone'));
  await expect.poll(() => vi.getTimerCount()).toBeGreaterThan(0);
  vi.advanceTimersByTime(1000);
  await expect.element(field).toHaveValue('Hi');
});

test('what was typed for a window that is late is not pressed in a menu that comes before it', async () => {
  vi.useFakeTimers({ toFake: ['setTimeout', 'clearTimeout'] });
  onTestFinished(() => void vi.useRealTimers());
  drawPage();
  await userEvent.keyboard('{Enter}Anna');
  vi.advanceTimersByTime(5000);
  const menuHasCome = registerPendingDialog(() => {}, false);
  menuHasCome();
  const field = page.getByRole('textbox', { name: 'Message' });
  await userEvent.click(field);
  vi.advanceTimersByTime(1000);
  expect(field.element()).toHaveProperty('value', '');
});

test('what is typed for a window that does not come goes where the focus is', async () => {
  vi.useFakeTimers({ toFake: ['setTimeout', 'clearTimeout'] });
  onTestFinished(() => void vi.useRealTimers());
  drawPage();
  await userEvent.keyboard('{Enter}');
  const field = page.getByRole('textbox', { name: 'Message' });
  await userEvent.click(field);
  await userEvent.keyboard('Hi');
  vi.advanceTimersByTime(5000);
  expect(isDialogOpen()).toBe(false);
  const valueLater = () => {
    vi.advanceTimersByTime(100);
    return (field.element() as HTMLInputElement).value;
  };
  await expect.poll(valueLater).toBe('Hi');
});
