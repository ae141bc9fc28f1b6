/*
 * Clicks and types through the real browser, so that events are trusted and carry a click count,
 * and checks which presses reach the handlers. The small components each change something
 * different after a click: the element, its pressed state, its number or the subject around it.
 * The listeners are registered once for all tests, and the last accepted press carries over from
 * one test to the next.
 */
import { useState } from 'react';
import { expect, test, vi } from 'vitest';
import { page, userEvent } from 'vitest/browser';
import { renderElement } from '#base/testing/renderElement.ts';
import { Button } from '#ui/base/Button.tsx';
import { DropdownMenu } from '#ui/common/DropdownMenu.tsx';
import { FloatingSheet } from '#ui/sheet/FloatingSheet.tsx';
import { isSecondPress, refuseSecondPresses } from './secondPress.ts';

refuseSecondPresses(document);
/** People need some time between two clicks. */
const likePeople = { delay: 20 };
// On a busy machine, the second click may come late. So let the clock of the events run slower.
const { get: timeOf } = Object.getOwnPropertyDescriptor(Event.prototype, 'timeStamp')!;
// The real getter is called on the event itself, hence a function with its own `this`. The 600 ms
// within which a click counts as second last 60 s of real time here.
vi.spyOn(Event.prototype, 'timeStamp', 'get').mockImplementation(function since(this: Event) {
  return timeOf!.call(this) / 100;
});
const button = (name: string) => page.getByRole('button', { name });

/** Replaces its button with another one at the same place, which asks for a confirmation. */
function Questions({ onDelete }: { onDelete: () => void }) {
  const [step, setStep] = useState('Continue');
  if (step === 'Continue') return <Button onClick={() => setStep('Delete')}>Continue</Button>;
  // The first button has no key, so this key makes React mount a new element instead of changing
  // the text of the old one.
  return (
    <Button key={step} onClick={onDelete}>
      Delete
    </Button>
  );
}

/**
 * The element and its text stay the same. Only `aria-pressed` tells that a second click would mean
 * the opposite.
 */
function Toggle() {
  const [isOn, setOn] = useState(false);
  return (
    <Button aria-pressed={isOn} onClick={() => setOn(!isOn)}>
      Microphone
    </Button>
  );
}

function Counter() {
  // The label goes from "Next month 0" to "Next month 1", but digits are left out of the
  // comparison, so each click keeps its meaning.
  const [months, setMonths] = useState(0);
  return <Button onClick={() => setMonths(months + 1)}>Next month {months}</Button>;
}

/** Asks about one person after another with the same button. Only `data-subject` changes. */
function People() {
  const [asked, setAsked] = useState(['Ana', 'Ben', 'Cem']);
  return (
    <div data-subject={asked[0]}>
      <p>{asked.join()}</p>
      <Button onClick={() => setAsked(asked.slice(1))}>Confirm</Button>
    </div>
  );
}

test('keeps the second click of a double click from confirming a question that has just appeared', async () => {
  const onDelete = vi.fn<() => void>();
  renderElement(<Questions onDelete={onDelete} />);
  await button('Continue').dblClick(likePeople);
  await expect.element(button('Delete')).toBeVisible();
  expect(onDelete).not.toHaveBeenCalled();
  // A single mouse click has a `detail` of 1, so it is accepted although the slowed clock still
  // places it within the 600 ms.
  await button('Delete').click();
  expect(onDelete).toHaveBeenCalledOnce();
});

test('ignores a second click that would undo the first or concern another person, but counts repeated clicks on "Next month"', async () => {
  renderElement(
    <>
      <Toggle />
      <Counter />
      <People />
    </>,
  );
  await button('Microphone').dblClick(likePeople);
  await expect.element(button('Microphone')).toHaveAttribute('aria-pressed', 'true');
  await button('Next month').tripleClick(likePeople);
  await expect.element(button('Next month 3')).toBeVisible();
  // The first click removes Ana, which changes the subject to Ben. If the second click counted,
  // only "Cem" would remain.
  await button('Confirm').dblClick(likePeople);
  await expect.element(page.getByText('Ben,Cem')).toBeVisible();
});

test('accepts another press after 600 ms', async () => {
  renderElement(<Button>Delete</Button>);
  let first!: MouseEvent;
  document.addEventListener('click', (event) => void (first = event), { once: true });
  await button('Delete').click();
  const { clientX, clientY } = first;
  const isAccepted = (afterMs: number) => {
    // The offset is added to the slowed time stamp, which `isSecondPress` also reads from the
    // stored press, so both are on the same scale.
    const timeStamp = first.timeStamp + afterMs;
    const target = button('Delete').element();
    return !isSecondPress({ target, timeStamp, clientX, clientY } as unknown as MouseEvent);
  };
  expect([400, 700].map(isAccepted)).toEqual([false, true]);
});

test('accepts fast clicks that are sent by software', () => {
  const press = vi.fn<() => void>();
  renderElement(
    <>
      <Button onClick={press}>One</Button>
      <Button onClick={press}>Other</Button>
    </>,
  );
  // Events sent by script aren't trusted, so they pass before any comparison. Otherwise their
  // equal coordinates and lack of a pointer type could make them look like a repeated tap.
  for (const name of ['One', 'Other'])
    button(name)
      .element()
      .dispatchEvent(new PointerEvent('click', { bubbles: true, detail: 1 }));
  expect(press).toHaveBeenCalledTimes(2);
});

test('opens a link only once on a double click', async () => {
  // Preventing the default keeps the browser from leaving the test page.
  const open = vi.fn((event: { preventDefault: () => void }) => event.preventDefault());
  renderElement(
    <a href="/car-park" onClick={open}>
      Car park
    </a>,
  );
  // Neither the link nor its meaning changes between the clicks. Links are the exception where an
  // unchanged control still refuses the repeat.
  await page.getByRole('link').dblClick(likePeople);
  expect(open).toHaveBeenCalledOnce();
});

test('opens another page only once on a double click, even if that page renders late', async () => {
  const { href } = window.location;
  // The button stays as it is and only the path changes, as if the new page hadn't rendered yet.
  const open = vi.fn<() => void>(() => window.history.replaceState(null, '', '/car-park'));
  renderElement(<Button onClick={open}>Car park</Button>);
  await button('Car park').dblClick(likePeople);
  // Restores the address before the assertion, so that a failure can't leave later tests on the
  // wrong path.
  window.history.replaceState(null, '', href);
  expect(open).toHaveBeenCalledOnce();
});

test('keeps a dialog or menu open that was opened with a double click', async () => {
  function Page() {
    const [open, setOpen] = useState(false);
    return (
      <>
        <Button onClick={() => setOpen(true)}>Share</Button>
        <FloatingSheet open={open} title="Link" onClose={() => setOpen(false)} />
        <DropdownMenu.Root>
          <DropdownMenu.Trigger>
            <button type="button">More</button>
          </DropdownMenu.Trigger>
          <DropdownMenu.Content>
            <DropdownMenu.Item>Rename</DropdownMenu.Item>
          </DropdownMenu.Content>
        </DropdownMenu.Root>
      </>
    );
  }
  renderElement(<Page />);
  await button('More').dblClick(likePeople);
  await expect.element(page.getByRole('menuitem')).toBeVisible();
  await userEvent.keyboard('{Escape}');
  await expect.element(page.getByRole('menuitem')).not.toBeInTheDocument();
  await button('Share').dblClick(likePeople);
  await expect.element(page.getByRole('dialog')).toBeVisible();
});

test('presses a button once while Enter is held, but adds a line for each repeat in a text field', async () => {
  const press = vi.fn<() => void>();
  renderElement(
    <>
      <Button onClick={press}>Delete</Button>
      <textarea />
    </>,
  );
  // Sends three keydown events and then one keyup. The second and third are marked as repeats,
  // which are refused on the button but not in the text area.
  const held = '{Enter>3/}';
  (button('Delete').element() as HTMLElement).focus();
  await userEvent.keyboard(held);
  expect(press).toHaveBeenCalledOnce();
  await userEvent.click(page.getByRole('textbox'));
  await userEvent.keyboard(held);
  await expect.element(page.getByRole('textbox')).toHaveValue('\n\n\n');
});
