/*
 * Tests `useSharedForm` through a small form whose props play the part of the service. Each test
 * calls `show` with a new etag to deliver a newer version while the user types or saves, then
 * checks the fields and whether a toast was shown. The tests rely on `show` updating the form that
 * is already there, because the typed text and the save state must survive.
 */
import { beforeEach, expect, test, vi } from 'vitest';
import { page, userEvent } from 'vitest/browser';
import { renderElement } from '#base/testing/renderElement.ts';
import { ToastContext } from '#ui/toast/useToast.ts';
import { useSharedForm } from './useSharedForm.ts';

/**
 * Returns a function, because the hook hands the result of a toast call to `onSessionReset`.
 */
const toasts = vi.fn(() => () => {});

function Note({ etag, ...latest }: { title: string; text: string; etag: string }) {
  const { form, change, submit } = useSharedForm(latest, etag, ['title', 'text']);
  return (
    <>
      <input value={form.title} onChange={({ target }) => change({ title: target.value })} />
      <textarea value={form.text} onChange={({ target }) => change({ text: target.value })} />
      <button type="button" onClick={() => void submit(async () => true)}>
        Save
      </button>
    </>
  );
}
const show = (title: string, text: string, etag: string) =>
  renderElement(
    <ToastContext value={toasts}>
      <Note title={title} text={text} etag={etag} />
    </ToastContext>,
  );
const [title, text] = [page.getByRole('textbox').first(), page.getByRole('textbox').last()];

beforeEach(() => void toasts.mockClear());

test('after a save, shows the text as the service returns it, and then follows changes by other users', async () => {
  show('Nets', 'one', '1');
  await text.fill('two');
  await page.getByRole('button').click();
  // The save has made "two" the stored text, so no field counts as changed and version 2 replaces
  // it.
  show('Nets', 'Two, as the service writes it', '2');
  await expect.element(text).toHaveValue('Two, as the service writes it');
  show('Nets', 'three', '3');
  await expect.element(text).toHaveValue('three');
  expect(toasts).not.toHaveBeenCalled();
});

test('follows other users in each field that the user has not changed', async () => {
  show('Nets', 'one', '1');
  // The next word would stick to this one if the space were lost.
  await text.click();
  await userEvent.keyboard('{End} ');
  show('Sails', 'one', '2');
  // At once, because the next save would undo the change.
  expect((title.element() as HTMLInputElement).value).toBe('Sails');
  await userEvent.keyboard('two');
  await expect.element(text).toHaveValue('one two');
  expect(toasts).not.toHaveBeenCalled();
});

test('shows the text that the next save will replace, but not if it is the text that the user has just saved', async () => {
  show('Nets', 'one', '1');
  await text.fill('two');
  await page.getByRole('button').click();
  await text.fill('two and three');
  // "two and three" differs from the saved "two", so it stays. No toast appears, because this is
  // the first version after a successful save.
  show('Nets', 'Two, as the service writes it', '2');
  await expect.element(text).toHaveValue('two and three');
  expect(toasts).not.toHaveBeenCalled();
  // Version 2 has ended the saved state, so "four" counts as another user's text.
  show('Nets', 'four', '3');
  await expect.element(text).toHaveValue('two and three');
  await expect.poll(() => toasts.mock.calls.length).toBe(1);
});
