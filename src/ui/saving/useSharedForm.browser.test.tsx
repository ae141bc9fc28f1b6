import { expect, test, vi } from 'vitest';
import { cdp, page, userEvent } from 'vitest/browser';
import { renderElement } from '#base/testing/renderElement.ts';
import { ToastContext } from '#ui/toast/useToast.ts';
import { useSharedForm } from './useSharedForm.ts';

const toasts = vi.fn(() => () => {});

function Note({ text, etag }: { text: string; etag: string }) {
  const { form, change, submit } = useSharedForm({ text }, etag);
  return (
    <>
      <textarea value={form.text} onChange={({ target }) => change({ text: target.value })} />
      <button type="button" onClick={() => void submit(async () => true)}>
        Save
      </button>
    </>
  );
}
const show = (text: string, etag: string, name = '') =>
  renderElement(
    <ToastContext value={toasts}>
      <Note key={name} text={text} etag={etag} />
    </ToastContext>,
  );
const field = page.getByRole('textbox');

test('after a save, shows the text as the service returns it, and then follows changes by other users', async () => {
  show('one', '1');
  await field.fill('two');
  await page.getByRole('button').click();
  show('Two, as the service writes it', '2');
  await expect.element(field).toHaveValue('Two, as the service writes it');
  show('three', '3');
  await expect.element(field).toHaveValue('three');
  expect(toasts).not.toHaveBeenCalled();
});

test('merges changes by other users at once, because the next save would overwrite them', () => {
  show('one', '1');
  show('one\ntwo', '2');
  expect((field.element() as HTMLTextAreaElement).value).toBe('one\ntwo');
});

test('keeps the caret in its line while another user adds a line above', async () => {
  show('one\ntwo\nthree', '1');
  await field.click();
  (field.element() as HTMLTextAreaElement).setSelectionRange(7, 7);
  await userEvent.keyboard(' and');
  show('zero\none\ntwo\nthree', '2');
  await userEvent.keyboard(' a half');
  await expect.element(field).toHaveValue('zero\none\ntwo and a half\nthree');
});

const keyboard = cdp() as unknown as {
  send: (method: string, input: Record<string, unknown>) => Promise<void>;
};
const beginWord = () =>
  keyboard.send('Input.imeSetComposition', { text: 'niha', selectionStart: 4, selectionEnd: 4 });

test('waits until an input method has finished a word before it adds changes by other users', async () => {
  show('one\ntwo', '1');
  await field.click();
  await userEvent.keyboard('{ControlOrMeta>}a{/ControlOrMeta}{ArrowRight}');
  await beginWord();
  show('zero\none\ntwo', '2');
  await keyboard.send('Input.insertText', { text: '你好' });
  await expect.element(field).toHaveValue('zero\none\ntwo你好');
});

test('follows changes by other users even if an earlier form was removed while an input method composed a word', async () => {
  show('one', '1', 'first');
  await field.click();
  await beginWord();
  show('one', '1', 'second');
  show('two', '2', 'second');
  await expect.element(field).toHaveValue('two');
});
