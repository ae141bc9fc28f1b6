/*
 * Checks in a real browser how the status components react to network changes, clicks, broken
 * pictures and late responses. The loading tests render `Note`, which puts its requests into
 * `asked` and its `replace` functions into `replaces`. A test can thus answer requests in any
 * order, and change a note that is no longer shown. Both collections are shared and never emptied,
 * so the order of the tests matters.
 */
import { useEffect } from 'react';
import { flushSync } from 'react-dom';
import { afterEach, expect, test, vi } from 'vitest';
import { renderElement } from '#base/testing/renderElement.ts';
import { page } from 'vitest/browser';
import '#ui/styles/styles.css';
import { Announcement } from './Announcement.tsx';
import { Avatar } from './Avatar.tsx';
import { LoadedView } from './LoadedView.tsx';
import { LoadFailedView } from './LoadFailedView.tsx';
import { useLoaded } from './useLoaded.ts';

// Gives `navigator.onLine` its real value back, so that a simulated network state doesn't reach
// the next test.
afterEach(() => {
  vi.restoreAllMocks();
});

/**
 * The property must change before the event, so that a listener that reads it sees the new state.
 * `flushSync` applies the resulting updates before the function returns, so going offline and
 * coming back aren't merged into one render.
 */
function setOnline(online: boolean) {
  vi.spyOn(navigator, 'onLine', 'get').mockReturnValue(online);
  flushSync(() => window.dispatchEvent(new Event(online ? 'online' : 'offline')));
}

test('retries a failed load once when the network is back', async () => {
  // Fails again on purpose: a retry that fails while online must not start another one.
  const onRetry = vi.fn(() => Promise.reject(new Error('still failing')));
  renderElement(<LoadFailedView onRetry={onRetry} />);
  setOnline(false);
  await expect.element(page.getByRole('button')).toHaveAttribute('data-kind', 'offline');
  expect(onRetry).not.toHaveBeenCalled();
  setOnline(true);
  await expect.element(page.getByRole('button')).toHaveAttribute('data-kind', 'load-failed');
  expect(onRetry).toHaveBeenCalledTimes(1);
});

test('ignores clicks on the retry button until the running retry has ended', async () => {
  // Takes the `reject` function of the latest retry, so that the test decides when that retry
  // ends.
  let fail = () => {};
  const onRetry = vi.fn(() => new Promise((_, reject) => (fail = () => reject(new Error()))));
  renderElement(<LoadFailedView onRetry={onRetry} />);
  const view = page.getByRole('button');
  await view.click();
  await expect.element(view).toHaveAttribute('aria-busy', 'true');
  // The button is `aria-disabled` now, and an ordinary click would wait until it is enabled.
  // `force` skips that wait.
  await view.click({ force: true });
  expect(onRetry).toHaveBeenCalledTimes(1);
  fail();
  await expect.element(view).toHaveAttribute('aria-busy', 'false');
  await view.click();
  expect(onRetry).toHaveBeenCalledTimes(2);
});

test('offers no retry for content that no longer exists', async () => {
  const cause = { response: { status: 404, data: { code: 'GONE' } } };
  renderElement(<LoadFailedView cause={cause} onRetry={() => {}} />);
  // Without a possible retry the view is an `output` element, whose implicit role is `status`.
  await expect.element(page.getByRole('status')).toHaveAttribute('data-kind', 'not-found');
  await expect.element(page.getByRole('button')).not.toBeInTheDocument();
});

test("shows a letter for a person whose picture can't be displayed", async () => {
  // The data URL holds no valid image, so the browser fires `error` without any network request.
  renderElement(<Avatar name="Sam" src="data:image/png,gone" />);
  await expect.element(page.getByRole('img', { name: 'Sam' })).toHaveTextContent('S');
});

/** The requests to load a note. The test answers them in any order. */
const asked: { name: string; answer(text: string): void; fail(): void }[] = [];

/** The `replace` function of each note, by the name of the note. */
const replaces: Record<string, (text: string) => void> = {};

function Note({ name }: { name: string }) {
  const note = useLoaded(
    name,
    () =>
      new Promise<string>((answer, reject) =>
        asked.push({ name, answer, fail: () => reject(new Error('broken')) }),
      ),
  );
  // Runs again when `replace` changes, but leaves the entries of other names alone. After a switch
  // from `earlier` to `next`, `replaces.earlier` still belongs to the loader of the earlier note.
  useEffect(() => void (replaces[name] = note.replace), [name, note.replace]);
  return (
    <>
      <LoadedView loaded={note} placeholder={<i>empty place</i>}>
        {(text) => <p>{text}</p>}
      </LoadedView>
      <button type="button" onClick={note.reload}>
        Again
      </button>
      <button type="button" onClick={() => note.replace('edited')}>
        Edit
      </button>
    </>
  );
}

test('keeps the loaded text until there is a newer one, and never shows the text of another note', async () => {
  const show = (name: string) => renderElement(<Note name={name} />);
  const again = page.getByRole('button', { name: 'Again' });
  show('first');
  await expect.element(page.getByText('empty place')).toBeVisible();
  // The fixed indexes from 0 to 5 hold only if no earlier test has rendered a `Note`.
  asked[0]!.answer('first text');
  await expect.element(page.getByText('first text')).toBeVisible();

  await again.click();
  asked[1]!.fail();
  await expect.element(page.getByRole('alert')).toBeVisible();
  // A failed reload sets only the error, so the old text stays below the alert.
  await expect.element(page.getByText('first text')).toBeVisible();

  await again.click();
  await page.getByRole('button', { name: 'Edit' }).click();
  // The edit has aborted this request, so its answer must not overwrite the edited text.
  asked[2]!.answer('from before the edit');
  await expect.element(page.getByText('edited')).toBeVisible();
  await expect.element(page.getByRole('alert')).not.toBeInTheDocument();

  await again.click();
  show('second');
  await expect.element(page.getByText('empty place')).toBeVisible();
  // Request 3 belongs to the first note, which is no longer shown. Request 4 is the first load of
  // the second note, and its failure brings up the retry button that sends request 5.
  asked[3]!.answer('late first text');
  asked[4]!.fail();
  await page.getByRole('button', { name: 'Couldn’t load' }).click();
  asked[5]!.answer('second text');
  await expect.element(page.getByText('second text')).toBeVisible();
  expect(asked.map(({ name }) => name).slice(3)).toEqual(['first', 'second', 'second']);
});

test('loads the next note even if the previous one is saved late', async () => {
  const show = (name: string) => renderElement(<Note name={name} />);
  show('earlier');
  await expect.element(page.getByText('empty place')).toBeVisible();
  show('next');
  // Waits for the new request, because `asked` still ends with the one for `earlier` until the
  // effect has run.
  await expect.poll(() => asked.at(-1)!.name).toBe('next');
  // Aborts only what the loader of `earlier` is running. With one loader for both notes, this
  // would cancel the load of `next`.
  replaces.earlier!('saved late');
  asked.at(-1)!.answer('next text');
  await expect.element(page.getByText('next text')).toBeVisible();
});

test('announces a text when it changes, not when it appears with the page', async () => {
  const output = renderElement(<Announcement text="Anna" />).querySelector('output');
  expect(output).toBeEmptyDOMElement();
  renderElement(<Announcement text="Ben" />);
  await expect.element(output).toHaveTextContent('Ben');
  // Selects the whole page while the text is still shown, to check that a copy leaves it out.
  getSelection()!.selectAllChildren(document.body);
  expect(String(getSelection())).not.toContain('Ben');
  // The text stays for 3000 ms, so the wait must be longer than that.
  await expect.element(output, { timeout: 5000 }).toBeEmptyDOMElement();
});
