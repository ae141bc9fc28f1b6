/*
 * Fires the event of the phone's back key at rendered pages and checks what it closes, or whether
 * it leaves the page. `Page` installs both the handling of the application and an action of its
 * own, so calls of `leavePage` show that nothing else has taken the event. `pressBack` relies on
 * `dispatchEvent` returning false once a listener has called `preventDefault`.
 */
import { afterEach, expect, test, vi } from 'vitest';
import { renderElement, undraw } from '#base/testing/renderElement.ts';
import { page } from 'vitest/browser';
import { useNativeBackAction } from '#routing/nativeBack.ts';
import { useNativeBackHandling } from './nativeBack.ts';
import { useSoftKeyboardOpen } from '#ui/environment/softKeyboard.ts';
import { useCloseByEscape } from '#ui/environment/useCloseByEscape.ts';
import { FloatingSheet } from '#ui/sheet/FloatingSheet.tsx';
import { EvidencePopover } from '#features/summary/evidence/EvidencePopover.tsx';

const leavePage = vi.fn();

/**
 * The handling of the application stops the event when it closes something, so `leavePage` runs
 * only if there was nothing to close. The text about the keyboard lets a test wait for the state
 * that the handler reads.
 */
function Page({ menu }: { menu?: 'open' | 'closed' }) {
  useNativeBackHandling();
  useNativeBackAction(true, leavePage);
  return (
    <>
      <input aria-label="Title" />
      {useSoftKeyboardOpen() && 'The keyboard is open'}
      {menu && <div role="menu" data-state={menu} />}
    </>
  );
}

/** Returns whether a listener has handled the back key. */
const pressBack = () =>
  !window.dispatchEvent(new Event('vorlane:native-back', { cancelable: true }));

// The tests share this mock, so a call left over from one test would break `not.toHaveBeenCalled`
// in the next.
afterEach(() => leavePage.mockClear());

test('the back key closes an open menu first, and otherwise leaves the page', async () => {
  const escape = vi.fn();
  document.addEventListener('keydown', escape);
  renderElement(<Page menu="open" />);
  expect(pressBack()).toBe(true);
  // This menu is a bare element that can't close itself, so the test looks for the Escape key,
  // which bubbles from the body to the document.
  expect(escape).toHaveBeenCalledWith(expect.objectContaining({ key: 'Escape' }));
  expect(leavePage).not.toHaveBeenCalled();

  // A menu that is still in the document but marked as closed must not hold up the back key.
  renderElement(<Page menu="closed" />);
  expect(pressBack()).toBe(true);
  expect(leavePage).toHaveBeenCalledOnce();
  undraw();
  document.removeEventListener('keydown', escape);
  // With the page removed, its listeners must be gone too, so nobody handles the event.
  expect(pressBack()).toBe(false);
});

test('the back key only closes the software keyboard while that is open', async () => {
  await page.viewport(400, 800);
  renderElement(<Page />);
  const input = page.getByLabelText('Title').element() as HTMLElement;
  input.focus();
  // Losing 350 of 800 pixels in height while an input has the focus looks like a software keyboard
  // opening.
  await page.viewport(400, 450);
  // The handler uses the keyboard state of the last render. Pressed earlier, the back key would
  // leave the page.
  await expect.element(page.getByText('The keyboard is open')).toBeVisible();
  expect(pressBack()).toBe(true);
  expect(document.activeElement).toBe(document.body);
  expect(leavePage).not.toHaveBeenCalled();
});

test('the back key closes a sheet', async () => {
  const close = vi.fn();
  renderElement(
    <>
      <Page />
      <FloatingSheet open onClose={close} title="Share" />
    </>,
  );
  await expect.element(page.getByRole('dialog', { name: 'Share' })).toBeVisible();
  expect(pressBack()).toBe(true);
  expect(close).toHaveBeenCalledOnce();
  expect(leavePage).not.toHaveBeenCalled();
});

test('the back key closes a panel that a button has opened', async () => {
  renderElement(
    <>
      <Page />
      <EvidencePopover sources={[{ text: 'Short', speaker: 'Ann' }]} />
    </>,
  );
  await page.getByRole('button', { name: 'Sources: 1' }).click();
  const sources = page.getByRole('region', { name: 'Sources: 1' });
  await expect.element(sources).toBeVisible();
  // The handler finds this panel by its attribute and its visible box, not as a dialog. Its
  // removal is awaited, because React may draw it later.
  expect(pressBack()).toBe(true);
  await expect.element(sources).not.toBeInTheDocument();
  expect(leavePage).not.toHaveBeenCalled();
});

test('the back key does what Escape would do, and otherwise leaves the page', () => {
  const close = vi.fn();
  // Registers something to close without drawing a dialog or a panel, so only `closesByEscape` can
  // make the handler press Escape.
  function Pane({ open }: { open: boolean }) {
    useCloseByEscape(open, close);
    return <Page />;
  }
  renderElement(<Pane open />);
  expect(pressBack()).toBe(true);
  expect(close).toHaveBeenCalledOnce();
  expect(leavePage).not.toHaveBeenCalled();

  renderElement(<Pane open={false} />);
  expect(pressBack()).toBe(true);
  // Still the one call from the first press: with `open` false, the second press goes to the page.
  expect(close).toHaveBeenCalledOnce();
  expect(leavePage).toHaveBeenCalledOnce();
});
