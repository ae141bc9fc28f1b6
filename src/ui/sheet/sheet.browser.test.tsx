/*
 * Runs the dialogs in a real browser page and checks focus, closing, animation and the answers to
 * questions. `Opener` covers the path from a button to a sheet and back, while `Asker` hands its
 * `confirm` function to the tests through `given`, so that they can ask from outside React. The
 * mock `closed` is shared and counts the requests to close. Where a test renders `sheet(true)` and
 * then `sheet(false)`, the second call must update the dialog that is already there, because the
 * focus and the animation carry over.
 */
import { useEffect, useState } from 'react';
import { beforeEach, expect, onTestFinished, test, vi } from 'vitest';
import { renderElement } from '#base/testing/renderElement.ts';
import { page, userEvent } from 'vitest/browser';
import { Button } from '#ui/base/Button.tsx';
import { DropdownMenu } from '#ui/common/DropdownMenu.tsx';
import '#ui/styles/styles.css';
import { FloatingSheet } from './FloatingSheet.tsx';
import type { FloatingSheetProps } from './FloatingSheet.tsx';
import { SheetContainerContext } from './sheetContainer.ts';
import { useConfirm, type Confirm } from './useConfirm.tsx';

const closed = vi.fn();
// Without this, `toHaveBeenCalledOnce` would also count the closings of earlier tests.
beforeEach(() => closed.mockClear());

/**
 * `open` and `onClose` come after the spread, so the props of a test can't replace them, but they
 * can replace the title.
 */
function Opener(sheet: Partial<FloatingSheetProps>) {
  const [open, setOpen] = useState(false);
  return (
    <>
      <Button onClick={() => setOpen(true)}>Open</Button>
      <FloatingSheet
        title="Window"
        {...sheet}
        open={open}
        onClose={() => {
          closed();
          setOpen(false);
        }}
      >
        <Button>Inside</Button>
      </FloatingSheet>
    </>
  );
}

/**
 * A locator searches the page anew whenever it is used, so it can be created before anything is
 * rendered.
 */
const dialog = page.getByRole('dialog', { name: 'Window' });
const opener = page.getByRole('button', { name: 'Open' });

test('keeps the focus inside a dialog, and returns the focus when the dialog closes', async () => {
  renderElement(<Opener />);
  await opener.click();
  await expect.element(dialog).toHaveFocus();
  // The sheet has two buttons, Close and Inside, so five presses go past the last one and show
  // that the focus wraps around.
  for (let press = 0; press < 5; press++) {
    await userEvent.tab();
    expect(dialog.element().contains(document.activeElement)).toBe(true);
  }
  // The second Escape reaches a dialog that is still in its closing animation. `requestClose`
  // ignores it because `open` is already false, so `closed` is called once.
  await userEvent.keyboard('{Escape}{Escape}');
  await expect.element(dialog).not.toBeInTheDocument();
  expect(closed).toHaveBeenCalledOnce();
  await expect.element(opener).toHaveFocus();
});

// The attribute is set on the fieldset, not on the input. The input still matches `:disabled` in
// one case and `[hidden] *` in the other, which are the two selectors of `holdFocus`.
test.each(['disabled', 'hidden'])('returns the focus to a field that was %s', async (state) => {
  const draft = (isUnusable: boolean) => (
    <FloatingSheet open title="Window" onClose={closed}>
      <fieldset {...{ [state]: isUnusable }}>
        <input data-autofocus="" />
      </fieldset>
    </FloatingSheet>
  );
  renderElement(draft(false));
  await expect.element(page.getByRole('textbox')).toHaveFocus();
  renderElement(draft(true));
  // The observer has moved the focus to the panel and remembers the input, which gets the focus
  // back once it no longer matches.
  await expect.element(dialog).toHaveFocus();
  renderElement(draft(false));
  await expect.element(page.getByRole('textbox')).toHaveFocus();
});

test('keeps the close button and the buttons at the bottom of a long form visible', async () => {
  renderElement(
    <FloatingSheet open title="Window" onClose={closed}>
      <div style={{ height: 2000 }} />
      <Button className="vl-sheet-foot">Save</Button>
    </FloatingSheet>,
  );
  for (const name of ['Close', 'Save'])
    await expect.element(page.getByRole('button', { name })).toBeInViewport();
});

test('keeps a dialog open if Escape was pressed in a field that handles the key itself', async () => {
  renderElement(
    <FloatingSheet open title="Window" onClose={closed}>
      <input data-own-escape="" data-autofocus="" />
    </FloatingSheet>,
  );
  // `keepOwnEscape` looks at the target of the key event, so the field must have the focus before
  // the key is pressed.
  await expect.element(page.getByRole('textbox')).toHaveFocus();
  await userEvent.keyboard('{Escape}');
  expect(closed).not.toHaveBeenCalled();
});

test('ignores a second click in a dialog that is closing', async () => {
  renderElement(<Opener />);
  await opener.click();
  // The first click sets `open` to false. The second hits the same button while the card is still
  // animating, and must not reach `onClose` again.
  await userEvent.dblClick(document.querySelector('[data-floating-close]')!);
  await expect.element(dialog).not.toBeInTheDocument();
  expect(closed).toHaveBeenCalledOnce();
});

test.each([
  { closeOnBackdrop: true, stays: false },
  { closeOnBackdrop: false, stays: true },
])(
  'handles a press beside a dialog with closeOnBackdrop $closeOnBackdrop',
  async ({ closeOnBackdrop, stays }) => {
    renderElement(<Opener closeOnBackdrop={closeOnBackdrop} />);
    await opener.click();
    await expect.element(dialog).toBeVisible();
    // A point 5 pixels from the corner of the mask lies beside the centred card.
    await userEvent.click(document.querySelector('.vl-mask')!, { position: { x: 5, y: 5 } });
    expect(closed).toHaveBeenCalledTimes(stays ? 0 : 1);
    // `closeOnBackdrop` doesn't affect Escape, so this closes the dialog that stayed open. For the
    // one that is already closing, it changes nothing.
    await userEvent.keyboard('{Escape}');
    await expect.element(dialog).not.toBeInTheDocument();
  },
);

test('continues from the current position if a dialog opens again while it is closing', async () => {
  const sheet = (open: boolean) => (
    <FloatingSheet open={open} onClose={closed} title="Window">
      {open ? 'Shown' : 'Changed'}
    </FloatingSheet>
  );
  renderElement(sheet(true));
  // `moveSheet` cancels its animations at the end of an opening. A finished one would otherwise
  // still be listed, because it has `fill: 'both'`.
  await expect.poll(() => dialog.element().getAnimations()).toEqual([]);
  renderElement(sheet(false));
  const opacity = () => Number(getComputedStyle(dialog.element()).opacity);
  // Pausing at 80 of the 160 milliseconds fixes the closing halfway, so the measured opacity
  // doesn't depend on the speed of the test.
  for (const movement of dialog.element().getAnimations()) {
    movement.pause();
    movement.currentTime = 80;
  }
  // `Held` keeps the earlier children while the dialog closes, although 'Changed' has been
  // rendered.
  expect(dialog.element().textContent).toContain('Shown');
  const before = opacity();
  expect(before).toBeLessThan(1);
  renderElement(sheet(true));
  // The interrupted closing leaves its opacity as an inline style, from which the opening starts.
  // The margin of 0.01 allows for rounding.
  expect(opacity()).toBeGreaterThanOrEqual(before - 0.01);
  await expect.poll(() => dialog.element().getAnimations()).toEqual([]);
  // An inline opacity left after the opening would make the next run look like an interrupted one.
  expect(dialog.element().getAttribute('style')).not.toContain('opacity');
});

test('opens a modal dialog in another document, closes it with Escape and returns the focus in that document', async () => {
  // The document of the frame differs from `document`, which makes `FloatingSheet` use the native
  // `dialog` element.
  const frame = document.body.appendChild(document.createElement('iframe'));
  const other = frame.contentDocument!;
  const trigger = other.body.appendChild(other.createElement('button'));
  // The sheet remembers the active element when it is first rendered, so the button needs the
  // focus before that.
  trigger.focus();
  const sheet = (open: boolean) => (
    <SheetContainerContext value={other.body}>
      <FloatingSheet open={open} onClose={closed} title="Window" />
    </SheetContainerContext>
  );
  onTestFinished(() => frame.remove());
  renderElement(sheet(true));
  await expect.poll(() => other.querySelector('dialog')?.matches(':modal')).toBe(true);
  expect(other.activeElement?.className).toContain('vl-floating-window');
  // The browser sends `cancel` when Escape is pressed in a modal `dialog`. The event must be
  // cancelable, because the handler prevents the immediate closing.
  other.querySelector('dialog')!.dispatchEvent(new Event('cancel', { cancelable: true }));
  expect(closed).toHaveBeenCalledOnce();
  // `closed` is only a mock and doesn't change `open`, so the test has to close the sheet itself.
  renderElement(sheet(false));
  await expect.poll(() => other.querySelector('dialog')).toBeNull();
  await expect.poll(() => other.activeElement).toBe(trigger);
});

const given = {} as { ask: Confirm };

function Asker() {
  const [confirm, question] = useConfirm();
  // Without a dependency list, the effect runs after each render, so `given.ask` is the latest
  // function.
  useEffect(() => void (given.ask = confirm));
  const remove = () => void confirm({ title: 'Delete it?', confirmLabel: 'Delete' });
  return (
    <>
      <DropdownMenu.Root>
        <DropdownMenu.Trigger>
          <button type="button">More</button>
        </DropdownMenu.Trigger>
        <DropdownMenu.Content>
          <DropdownMenu.Item onSelect={remove}>Remove</DropdownMenu.Item>
        </DropdownMenu.Content>
      </DropdownMenu.Root>
      {question}
    </>
  );
}

const question = page.getByRole('dialog', { name: 'Delete it?' });
/**
 * The buttons are found by their position, because some tests give a `confirmLabel` and others
 * don't.
 */
const yes = question.getByRole('button').last();
const no = question.getByRole('button').first();

test('keeps a question open while its action is running and after the action has failed', async () => {
  renderElement(<Asker />);
  // Each run of the action replaces these functions, so they settle the promise of the latest
  // click.
  let settle = { resolve: () => {}, reject: () => {} };
  const action = vi.fn(
    () => new Promise<void>((resolve, reject) => void (settle = { resolve, reject })),
  );
  const answer = vi.fn();
  void given.ask({ title: 'Delete it?', action }).then(answer);
  await yes.click();
  await expect.element(no).toBeDisabled();
  // While the action runs, Escape must not close the question and Enter must not start the action
  // again.
  await userEvent.keyboard('{Escape}{Enter}');
  expect(action).toHaveBeenCalledOnce();
  settle.reject();
  await expect.element(no).toBeEnabled();
  // A failed action leaves the question unanswered, so the promise of `ask` is still pending and
  // the user can try again.
  expect(answer).not.toHaveBeenCalled();
  await yes.click();
  settle.resolve();
  await expect.poll(() => answer).toHaveBeenCalledWith(true);
  await expect.element(question).not.toBeInTheDocument();
});

test('declines a question when another question replaces it or the user presses Escape', async () => {
  renderElement(<Asker />);
  const first = given.ask({ title: 'First?' });
  const second = given.ask({ title: 'Delete it?' });
  // The first promise must settle when it is replaced, or its caller would wait forever.
  expect(await first).toBe(false);
  await expect.element(question).toBeVisible();
  await userEvent.keyboard('{Escape}');
  expect(await second).toBe(false);
});

test("returns the focus to the menu's button after a question that was opened from the menu", async () => {
  renderElement(<Asker />);
  const more = page.getByRole('button', { name: 'More' });
  await more.click();
  await page.getByRole('menuitem', { name: 'Remove' }).click();
  await expect.element(yes).toHaveFocus();
  // Enter presses the focused button, which is the confirming one because the question isn't
  // marked as dangerous.
  await userEvent.keyboard('{Enter}');
  await expect.element(question).not.toBeInTheDocument();
  await expect.element(more).toHaveFocus();
  // A `pointer-events: none` left on the body by the menu or the dialog would block the mouse on
  // the whole page.
  expect(getComputedStyle(document.body).pointerEvents).toBe('auto');
});

// The button that opened the question can't take the focus back in either case. If it is only
// disabled, the focus goes to its row; if the row is gone, it goes to the list.
test.each([
  ['is being deleted', 'listitem'],
  ['has been deleted', 'list'],
] as const)('after a question, the focus stays in the list if the row %s', async (state, role) => {
  function Rows() {
    const [confirm, dialogOfRow] = useConfirm();
    const [isConfirmed, setConfirmed] = useState(false);
    const remove = async () => setConfirmed(await confirm({ title: 'Delete it?' }));
    const isGone = isConfirmed && state === 'has been deleted';
    return (
      <>
        <ul>
          {!isGone && (
            <li>
              <Button disabled={isConfirmed} onClick={() => void remove()}>
                Delete
              </Button>
            </li>
          )}
        </ul>
        {dialogOfRow}
      </>
    );
  }
  renderElement(<Rows />);
  await page.getByRole('button', { name: 'Delete' }).click();
  await yes.click();
  await expect.element(page.getByRole(role)).toHaveFocus();
});
