/*
 * Checks tooltips, buttons, a switch and tabs in a real browser, where the results depend on
 * layout, focus and emulated media. `showTooltips` runs once for the whole module, and its
 * listeners on the document serve the tooltip tests. `hint` is a locator that searches the page
 * anew at each use, so it can be shared although the tooltip comes and goes. The skin copy, touch
 * and forced-colours settings would leak into later tests, so `onTestFinished` resets them even
 * after a failure.
 */
import { beforeEach, expect, onTestFinished, test, vi } from 'vitest';
import { renderElement } from '#base/testing/renderElement.ts';
import { cdp, page, userEvent } from 'vitest/browser';
import { setLanguage } from '#i18n/languages.ts';
import { applySkinCopy } from '#i18n/tables.ts';
import { t } from '#i18n/texts.ts';
import '#ui/styles/styles.css';
import { Button } from './Button.tsx';
import { IconButton } from './IconButton.tsx';
import { Switch } from './Switch.tsx';
import { Tabs } from './Tabs.tsx';
import { showTooltips } from './tooltips.ts';

showTooltips(document);

const pressed = vi.fn();
// The spy is shared by the module, so calls from an earlier test would otherwise count in a later
// one.
beforeEach(() => pressed.mockClear());

const hint = page.getByRole('tooltip');

test('shows a tooltip on hover and keyboard focus, also on a disabled button, until Escape is pressed', async () => {
  renderElement(
    <>
      <IconButton title="Rename" className="size-8" />
      <Button disabled tooltip="Nothing to save">
        Save
      </Button>
    </>,
  );
  // `force` skips the checks that the browser driver makes before it moves the mouse to an
  // element.
  await page.getByRole('button', { name: 'Save' }).hover({ force: true });
  await expect.element(hint).toHaveTextContent('Nothing to save');
  await page.getByRole('button', { name: 'Rename' }).hover();
  await expect.element(hint).toHaveTextContent('Rename');
  await userEvent.unhover(page.getByRole('button', { name: 'Rename' }));
  await expect.element(hint).not.toBeInTheDocument();
  // The disabled button can't take the focus, so Tab reaches "Rename". The tooltip follows the
  // `keyup` of Tab, not the focus itself.
  await userEvent.tab();
  await expect.element(hint).toHaveTextContent('Rename');
  await userEvent.keyboard('{Escape}');
  await expect.element(hint).not.toBeInTheDocument();
});

test('shows no tooltip if the button already shows the same text, or if a script moved the focus', async () => {
  renderElement(
    <>
      <Button tooltip="Rename">Rename</Button>
      <Button tooltip="Rename the recording" className="w-20">
        <span className="truncate">Rename the recording</span>
      </Button>
      <Button tooltip="Delete">
        <span className="sr-only">Delete</span>
      </Button>
    </>,
  );
  await userEvent.tab();
  // Without `exact`, the name would also match "Rename the recording".
  await expect.element(page.getByRole('button', { name: 'Rename', exact: true })).toHaveFocus();
  await expect.element(hint).not.toBeInTheDocument();
  await userEvent.tab();
  // The label is `w-20` wide and truncated, so the text is wider than its box and the tooltip has
  // something to add. The `sr-only` text of the next button counts as cut off for the same reason.
  await expect.element(hint).toHaveTextContent('Rename the recording');
  await userEvent.tab();
  await expect.element(hint).toHaveTextContent('Delete');
  await userEvent.keyboard('{Escape}');
  // `focus()` sends no key event, and the `keyup` of "b" is neither Tab nor an arrow key, so
  // nothing asks for a tooltip. Escape has removed the previous one first.
  page.getByRole('button', { name: 'Rename the recording' }).element().focus();
  await userEvent.keyboard('b');
  await expect.element(hint).not.toBeInTheDocument();
});

test('shows a tooltip if an element around the text cuts the text off', async () => {
  // The keys are the classes that cut the text. They sit on the paragraph and not on the span with
  // the tooltip, so `showsInFull` must look at ancestors too. `truncate` fails its width check,
  // `line-clamp-2` its check of the last line.
  const texts = {
    truncate: 'Reservations of two weeks',
    'line-clamp-2': 'Who lends, and who borrows',
  };
  renderElement(
    Object.entries(texts).map(([cut, text]) => (
      <p key={cut} className={`w-20 ${cut}`}>
        <span data-tooltip={text}>{text}</span>
      </p>
    )),
  );
  for (const text of Object.values(texts)) {
    // Points near the start of the text, because the centre of the span may lie in the part that
    // is cut off.
    await page.getByText(text).hover({ position: { x: 5, y: 5 } });
    await expect.element(hint).toHaveTextContent(text);
  }
});

test('writes an Arabic name from right to left, but an English sentence that begins with the name from left to right', async () => {
  await setLanguage('en');
  applySkinCopy({ en: { common: { retry: '{{name}} has left' } } });
  onTestFinished(() => applySkinCopy({}));
  // Mixes Arabic with Latin letters, so the order of the two parts on screen reveals the base
  // direction.
  const name = 'ميزانية (Q1)';
  const place = renderElement(
    <>
      <p className="truncate">{name}</p>
      <div className="wrap-anywhere">{name}</div>
      <p>{t('common.retry', { name })}</p>
    </>,
  );
  // Measures where a word is drawn, not where it stands in the string. The element's first child
  // must be a text node that contains the word.
  const leftOf = (element: Element, word: string) => {
    const text = element.firstChild as Text;
    const range = document.createRange();
    range.setStart(text, text.data.indexOf(word));
    range.setEnd(text, text.data.indexOf(word) + word.length);
    return range.getBoundingClientRect().left;
  };
  const [cut, broken, sentence] = place.children;
  expect(leftOf(cut!, 'Q1')).toBeLessThan(leftOf(cut!, 'ميزانية'));
  // The name reads from right to left but still stands at the left of the page.
  expect(leftOf(cut!, 'Q1')).toBeLessThan(100);
  expect(leftOf(broken!, 'Q1')).toBeLessThan(leftOf(broken!, 'ميزانية'));
  // The sentence also begins with Arabic, yet its English end is drawn to the right of the name.
  expect(leftOf(sentence!, 'left')).toBeGreaterThan(leftOf(sentence!, 'ميزانية'));
});

test('centres a tooltip above its element, wherever the previous tooltip was', async () => {
  const long = 'Whoever has this link reads the summary';
  renderElement(
    <p className="flex justify-between p-8">
      <span data-tooltip="Shared">
        <IconButton title={long} className="ml-40 size-8" />S
      </span>
      <IconButton title="Close" className="size-8" />
    </p>,
  );
  const middle = (element: Element) => {
    const { left, width } = element.getBoundingClientRect();
    return left + width / 2;
  };
  // Begins at the right edge because one hint element is reused and keeps its old `left`. The long
  // text must still be measured at full width there, or it would be centred wrongly afterwards.
  await page.getByRole('button', { name: 'Close' }).hover();
  await expect.element(hint).toHaveTextContent('Close');
  const button = page.getByRole('button', { name: long });
  await button.hover();
  await expect.element(hint).toHaveTextContent(long);
  // With 0 digits, `toBeCloseTo` allows a difference of less than half a pixel.
  expect(middle(hint.element())).toBeCloseTo(middle(button.element()), 0);
  // The button lies inside the "Shared" span, so the pointer moves from an inner tooltip element
  // to the outer one.
  await page.getByText('S', { exact: true }).hover({ position: { x: 5, y: 5 } });
  await expect.element(hint).toHaveTextContent('Shared');
});

test('updates a tooltip with its element, and removes both together', async () => {
  renderElement(<IconButton title="Pause" className="size-8" />);
  await page.getByRole('button').hover();
  await expect.element(hint).toHaveTextContent('Pause');
  // The pointer stays still from here on. The `MutationObserver` in `showTooltips` sees the new
  // `data-tooltip` and draws the hint again.
  renderElement(<IconButton title="Play" className="size-8" />);
  await expect.element(hint).toHaveTextContent('Play');
  // Now the observer finds that the anchor has left the page, and the hint is hidden.
  renderElement(null);
  await expect.element(hint).not.toBeInTheDocument();
});

test('enlarges small buttons on a touch screen, and leaves large buttons as they are', async () => {
  const useFinger = (enabled: boolean) =>
    cdp().send('Emulation.setTouchEmulationEnabled', { enabled });
  onTestFinished(async () => {
    await useFinger(false);
  });
  await useFinger(true);
  renderElement(
    <>
      <Button>Save</Button>
      <Button className="h-12">Settings</Button>
      <Button size="icon-sm" className="size-11" aria-label="More" />
    </>,
  );
  const buttons = page.getByRole('button');
  const heights = () => buttons.elements().map((button) => button.clientHeight);
  // Polls, as the new styles may not apply at once. Only the first button grows to 40; `h-12`
  // keeps its 48 pixels and `size-11` its 44.
  await expect.poll(heights).toEqual([40, 48, 44]);
});

test('keeps the focus on a loading control, and ignores its clicks', async () => {
  // One spy takes submit, click and change, so a single assertion at the end covers all three.
  const controls = (loading: boolean) => (
    <form onSubmit={pressed}>
      <Button type="submit" loading={loading} onClick={pressed}>
        Save
      </Button>
      <Switch aria-label="On" checked={false} loading={loading} onChange={pressed} />
    </form>
  );
  // The button gets the focus before it starts loading, as when a user has just pressed it.
  renderElement(controls(false));
  await userEvent.tab();
  renderElement(controls(true));
  await expect.element(page.getByRole('button', { name: 'Save' })).toHaveFocus();
  await userEvent.keyboard('{Enter}');
  // The switch can be reached while it loads because it is only `aria-disabled`. It passes no
  // change handler to Radix then, so Space has no effect.
  await userEvent.tab();
  await userEvent.keyboard(' ');
  expect(pressed).not.toHaveBeenCalled();
});

test('shows the state of switches and buttons in a high-contrast theme', async () => {
  const force = (value: string) =>
    cdp().send('Emulation.setEmulatedMedia', { features: [{ name: 'forced-colors', value }] });
  await force('active');
  // An empty value ends the emulation, and `then` drops the result of the command.
  onTestFinished(() => force('').then(() => {}));
  renderElement(
    <>
      <Switch aria-label="On" checked onChange={pressed} />
      <button aria-pressed>Chosen</button>
      <button aria-pressed={false}>Other</button>
    </>,
  );
  const styleOf = (name: string, role: 'button' | 'switch' = 'button') =>
    getComputedStyle(page.getByRole(role, { name }).element());
  expect(styleOf('On', 'switch').borderTopStyle).toBe('solid');
  // The comparison is between two elements, since the actual system colours depend on the
  // platform.
  expect(styleOf('On', 'switch').backgroundColor).not.toBe(styleOf('Other').backgroundColor);
  expect(styleOf('Chosen').outlineStyle).not.toBe(styleOf('Other').outlineStyle);
});

test('gives a link the look of a button', async () => {
  renderElement(
    <Button asChild>
      <a href="#there">There</a>
    </Button>,
  );
  // The role is still that of a link: `asChild` puts the class on the anchor instead of wrapping
  // it in a button.
  await expect.element(page.getByRole('link', { name: 'There' })).toHaveClass('vl-button');
});

test('hides a panel with `keepMounted` while another panel is shown', async () => {
  renderElement(
    <Tabs.Root defaultValue="first">
      <Tabs.List aria-label="Views">
        <Tabs.Trigger value="first">First</Tabs.Trigger>
        <Tabs.Trigger value="second">Second</Tabs.Trigger>
      </Tabs.List>
      <Tabs.Content value="first" keepMounted>
        One
      </Tabs.Content>
      <Tabs.Content value="second">Two</Tabs.Content>
    </Tabs.Root>,
  );
  await userEvent.tab();
  // Radix activates a tab as soon as an arrow key moves the focus to it.
  await userEvent.keyboard('{ArrowRight}');
  await expect.element(page.getByText('Two')).toBeVisible();
  // The text is still in the document. Without `keepMounted`, Radix would leave out the content of
  // the inactive panel.
  await expect.element(page.getByText('One')).not.toBeVisible();
});
