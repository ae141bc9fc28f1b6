/*
 * Renders small shared components in a browser and checks what a user would notice: where the keys
 * take the focus in a list, how a row opens, how far a slider's track is filled and which picture
 * an empty state shows. Each test renders its own elements and reads the result from the page. The
 * test of clicks also changes global state, a listener on the document and a property of the
 * window, and registers the removal of each with `onTestFinished`.
 */
import { expect, onTestFinished, test, vi } from 'vitest';
import { renderElement } from '#base/testing/renderElement.ts';
import { page, userEvent } from 'vitest/browser';
import { installDesktopShell } from '#hosts/doubles/desktop.ts';
import { SkinSlotOverrides } from '#ui/palette/SkinSlotOverrides.tsx';
import type { SlotMap } from '#ui/palette/skinContext.ts';
import { EmptyState } from './EmptyState.tsx';
import { List, ListRow } from './ListRow.tsx';
import { Range } from './Range.tsx';

// The focus stops at One, Two and Three and skips the row without a button. It doesn't wrap: two
// presses of the down arrow on Two end at Three. With Shift held, the focus stays, and a text
// field inside the list keeps its arrow keys.
test.each([
  { start: 'One', keys: '{ArrowDown}', lands: 'Two' },
  { start: 'Two', keys: '{ArrowDown}{ArrowDown}', lands: 'Three' },
  { start: 'Two', keys: '{ArrowUp}{ArrowUp}', lands: 'One' },
  { start: 'One', keys: '{End}', lands: 'Three' },
  { start: 'Three', keys: '{Home}', lands: 'One' },
  { start: 'One', keys: '{Shift>}{ArrowDown}{/Shift}', lands: 'One' },
  { start: 'Name', keys: '{ArrowDown}', lands: 'Name' },
])(
  'in a list with the focus on "$start", the keys $keys move the focus to "$lands"',
  async ({ start, keys, lands }) => {
    const open = () => {};
    renderElement(
      <List label="Rows">
        <ListRow title="One" onOpen={open} />
        <ListRow title="Without a button" />
        <ListRow title="Two" to="/two" />
        <ListRow title="Three" onOpen={open} />
        <li>
          <input aria-label="Name" />
        </li>
      </List>,
    );
    // A row with `to` is rendered as a link. Names that aren't listed here are looked up as
    // buttons.
    const roles: Record<string, 'textbox' | 'link'> = { Name: 'textbox', Two: 'link' };
    const named = (name: string) => page.getByRole(roles[name] ?? 'button', { name, exact: true });
    (named(start).element() as HTMLElement).focus();
    await userEvent.keyboard(keys);
    await expect.element(named(lands)).toHaveFocus();
  },
);

// By itself, a browser follows a focused link on Enter but not on Space, so the row has to handle
// Space.
test.each(['{Enter}', ' '])('opens a row that is a link with the key "%s"', async (key) => {
  const onOpen = vi.fn();
  renderElement(<ListRow title="One" to="/one" onOpen={onOpen} />);
  (page.getByRole('link').element() as HTMLElement).focus();
  await userEvent.keyboard(key);
  expect(onOpen).toHaveBeenCalledOnce();
});

test('opens a row in a new tab on a click with Ctrl or ⌘, but not in native shells, which have no tabs', () => {
  const clicks: string[] = [];
  // The click bubbles up to the document last, after the row's own handler. If nobody has
  // prevented it by then, the browser would follow the link. Preventing it here keeps the test
  // page in place.
  const elsewhere = (event: MouseEvent) => {
    const isLink = (event.target as Element).closest('a');
    if (isLink && !event.defaultPrevented) clicks.push('another tab');
    event.preventDefault();
  };
  document.addEventListener('click', elsewhere);
  onTestFinished(() => document.removeEventListener('click', elsewhere));
  const click = (keys?: MouseEventInit) => {
    const place = renderElement(
      <ListRow title="One" to="/one" onOpen={() => clicks.push('here')} />,
    );
    // Events made by a script neither bubble nor can be prevented unless told so. Without both
    // flags, the listener on the document would miss the click or `defaultPrevented` would stay
    // false.
    const init = { ...keys, bubbles: true, cancelable: true };
    place.querySelector('a, button')!.dispatchEvent(new MouseEvent('click', init));
  };
  click();
  click({ ctrlKey: true });
  click({ metaKey: true });
  // `splice(0)` also empties the list, so the last expectation sees only the click in the desktop
  // shell.
  expect(clicks.splice(0)).toEqual(['here', 'another tab', 'another tab']);

  onTestFinished(() => void Reflect.deleteProperty(window, 'appshell'));
  installDesktopShell();
  click({ ctrlKey: true });
  expect(clicks).toEqual(['here']);
});

// The first case is (3 - 1) / (5 - 1), so 50%. A value beyond the range stops at 100%, and a range
// without any width gives 0% rather than a division by zero.
test.each([
  [{ value: 3, min: 1, max: 5 }, '50%'],
  [{ value: 120 }, '100%'],
  [{ value: 4, min: 4, max: 4 }, '0%'],
])('fills the track of a slider at %o to %s', (input, progress) => {
  renderElement(<Range {...input} readOnly />);
  const slider = page.getByRole('slider').element() as HTMLElement;
  expect(slider.style.getPropertyValue('--vl-range-progress')).toBe(progress);
});

test("shows the skin's picture in an empty state, or else its illustration, and only an icon in the compact version", () => {
  const slots = { 'empty.generic': () => <i data-drawn="" /> };
  // Tells, in this order, whether the skin's picture, the illustration and the icon are present.
  // It searches the whole document, so the picture of the preceding render must be gone.
  const drawn = () =>
    ['[data-drawn]', '.vl-state-art', 'svg[width="24"]'].map((mark) =>
      Boolean(document.querySelector(mark)),
    );
  const show = (compact: boolean, withSlots: SlotMap) =>
    renderElement(
      <SkinSlotOverrides slots={withSlots}>
        <EmptyState title="Nothing" art="no-results" compact={compact} />
      </SkinSlotOverrides>,
    );
  show(false, slots);
  expect(drawn()).toEqual([true, false, false]);
  show(false, {});
  expect(drawn()).toEqual([false, true, false]);
  // The skin's picture is offered again, to show that the compact version ignores it.
  show(true, slots);
  expect(drawn()).toEqual([false, false, true]);
});
