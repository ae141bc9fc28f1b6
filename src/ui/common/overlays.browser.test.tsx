/*
 * Checks how a dialog, a menu, a question and a toast behave on top of each other, and which
 * presses open a menu. The app's stylesheet is imported because the stacking order depends on it.
 * The first three tests share `Editor`, a dialog with a menu that can ask a question, while the
 * last two use a menu on its own.
 */
import { useEffect } from 'react';
import { expect, test, vi } from 'vitest';
import { renderElement } from '#base/testing/renderElement.ts';
import { page, userEvent } from 'vitest/browser';
import { keepToasts } from '#base/testing/keepToasts.ts';
import '#ui/styles/styles.css';
import { Button } from '#ui/base/Button.tsx';
import { useConfirm } from '#ui/sheet/useConfirm.tsx';
import { ToastProvider } from '#ui/toast/ToastProvider.tsx';
import { useToast, type ShowToast } from '#ui/toast/useToast.ts';
import { Dialog } from './Dialog.tsx';
import { DropdownMenu } from './DropdownMenu.tsx';

/**
 * The question is rendered inside the dialog's content, although an item of the menu asks it. The
 * empty block gives the dialog some height below the button, where the menu can cover it.
 */
function Editor() {
  const [confirm, question] = useConfirm();
  return (
    <Dialog.Root defaultOpen>
      <Dialog.Content aria-describedby={undefined}>
        <Dialog.Title>Editor</Dialog.Title>
        <DropdownMenu.Root modal={false}>
          <DropdownMenu.Trigger>
            <button type="button">More</button>
          </DropdownMenu.Trigger>
          <DropdownMenu.Content>
            <DropdownMenu.Item onSelect={() => void confirm({ title: 'Delete it?' })}>
              Delete
            </DropdownMenu.Item>
          </DropdownMenu.Content>
        </DropdownMenu.Root>
        <div style={{ height: 300 }} />
        {question}
      </Dialog.Content>
    </Dialog.Root>
  );
}

test('shows a menu above the dialog that contains it, and a question from that menu above both', async () => {
  renderElement(<Editor />);
  await page.getByRole('button', { name: 'More' }).click();
  await page.getByRole('menuitem', { name: 'Delete' }).click();
  const question = page.getByRole('dialog', { name: 'Delete it?' });
  // The click has to reach the question's button, which it couldn't if the menu or the dialog
  // covered it.
  await question.getByRole('button').first().click();
  await expect.element(question).not.toBeInTheDocument();
  await expect.element(page.getByRole('dialog', { name: 'Editor' })).toBeVisible();
});

test('Escape in a menu closes only the menu, not the dialog that contains it', async () => {
  renderElement(<Editor />);
  await page.getByRole('button', { name: 'More' }).click();
  await expect.element(page.getByRole('menu')).toBeVisible();
  await userEvent.keyboard('{Escape}');
  await expect.element(page.getByRole('menu')).not.toBeInTheDocument();
  await expect.element(page.getByRole('dialog', { name: 'Editor' })).toBeVisible();
  // With the menu gone, the same key closes the dialog. This shows that the first press would have
  // closed it too, had the menu not taken the key.
  await userEvent.keyboard('{Escape}');
  await expect.element(page.getByRole('dialog', { name: 'Editor' })).not.toBeInTheDocument();
});

test('keeps a dialog open while the user presses a button in a toast', async () => {
  keepToasts();
  const undo = vi.fn();
  // Lets the test call the hook's function from outside React. `Shower` has to be inside the
  // provider to get that function, and its effect has no dependencies, so that `show` is replaced
  // after each render. Until then, it does nothing.
  let show: ShowToast = () => () => {};
  function Shower() {
    const given = useToast();
    useEffect(() => void (show = given));
    return <Editor />;
  }
  renderElement(
    <ToastProvider>
      <Shower />
    </ToastProvider>,
  );
  const editor = page.getByRole('dialog', { name: 'Editor' });
  await expect.element(editor).toBeVisible();
  show('Moved', 'success', { action: { label: 'Undo', onClick: undo } });
  const button = page.getByRole('button', { name: 'Undo' });
  await expect.element(button).toBeVisible();
  const before = document.activeElement;
  // Alt+T moves the focus to the toasts, and Tab from there to the button. Escape then only gives
  // the focus back to the element that had it before: the toast is still there for the click
  // below, and the dialog stays open.
  await userEvent.keyboard('{Alt>}t{/Alt}{Tab}');
  await expect.element(button).toHaveFocus();
  await userEvent.keyboard('{Escape}');
  expect(document.activeElement).toBe(before);
  await button.click();
  expect(undo).toHaveBeenCalledOnce();
  await expect.element(editor).toBeVisible();
});

const menuOf = (isBusy: boolean) => (
  <DropdownMenu.Root modal={false}>
    <DropdownMenu.Trigger>
      <Button loading={isBusy}>More</Button>
    </DropdownMenu.Trigger>
    <DropdownMenu.Content>
      <DropdownMenu.Item>Delete</DropdownMenu.Item>
    </DropdownMenu.Content>
  </DropdownMenu.Root>
);

const menu = menuOf(false);

test("a busy button doesn't open its menu", async () => {
  renderElement(menuOf(true));
  const button = page.getByRole('button', { name: 'More' });
  // With `force`, the click doesn't wait until the button can be clicked, which may not happen
  // while it is busy.
  await button.click({ force: true });
  (button.element() as HTMLElement).focus();
  await userEvent.keyboard('{Enter}');
  expect(button.element().ariaExpanded).toBe('false');
});

test('opens a menu for screen readers that fire only mouse events, but not after a touch', async () => {
  renderElement(menu);
  const button = page.getByRole('button', { name: 'More' }).element();
  // Makes a press without the pointer event that normally precedes it. Each dispatch gets a new
  // event.
  const press = () => new MouseEvent('mousedown', { bubbles: true, cancelable: true });
  button.dispatchEvent(press());
  // Gives a menu that opens by mistake one frame to show itself before the check.
  await new Promise(requestAnimationFrame);
  expect(button.ariaExpanded).toBe('false');
  // This press differs from the first only in `mozInputSource`, which the constructor of
  // `MouseEvent` doesn't accept, so it is assigned afterwards.
  button.dispatchEvent(Object.assign(press(), { mozInputSource: 0 }));
  await expect.element(page.getByRole('menuitem')).toBeVisible();
});
