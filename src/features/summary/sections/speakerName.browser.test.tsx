/*
 * Tests the control for renaming a speaker in a real browser, because focus, blur and scrolling
 * matter here. The rename function comes through a context and is replaced by one whose result the
 * test decides, so that a failed, a successful and a slow save can be played through.
 */
import { expect, test, vi } from 'vitest';
import { page, userEvent } from 'vitest/browser';
import { renderElement } from '#base/testing/renderElement.ts';
import { ToastContext } from '#ui/toast/useToast.ts';
import { SpeakerRenameContext } from '../card/contexts.ts';
import { SpeakerNameControl } from './SpeakerNameControl.tsx';

test('keeps the field open until the name is saved, and does not send an unchanged name', async () => {
  const wanted: string[] = [];
  const toasts: unknown[] = [];
  // Read anew at each call of rename, so the test can let the first attempt fail and a later one
  // succeed.
  let answer = () => Promise.reject<boolean>(new Error('offline'));
  const rename = (name: string) => {
    wanted.push(name);
    return answer();
  };
  const showToast = (message: unknown) => {
    toasts.push(message);
    return () => {};
  };
  renderElement(
    <ToastContext value={showToast}>
      <SpeakerRenameContext value={(id) => (id === 'a' ? rename : undefined)}>
        <SpeakerNameControl name="Ann" speakerId="a" />
        <SpeakerNameControl name="Ben" speakerId="b" />
      </SpeakerRenameContext>
    </ToastContext>,
  );
  const edit = page.getByRole('button');
  const field = page.getByRole('textbox');
  // The context has no rename function for "b", so only Ann's name gets a button.
  expect(edit.elements()).toHaveLength(1);

  // Enter without a change closes the field, returns the focus to the button and sends nothing.
  await edit.click();
  await userEvent.keyboard('{Enter}');
  await expect.element(edit).toHaveFocus();
  expect(wanted).toEqual([]);

  await edit.click();
  await field.fill(' Anna ');
  // The field also loses the focus when the user switches to another window. The name isn't saved then.
  const hasFocus = vi.spyOn(document, 'hasFocus').mockReturnValue(false);
  (field.element() as HTMLInputElement).blur();
  hasFocus.mockRestore();
  expect(wanted).toEqual([]);
  // After the failure there is one message, and the field keeps the text as typed, spaces
  // included, so the user can try again.
  await field.click();
  await userEvent.keyboard('{Enter}');
  await expect.poll(() => toasts).toHaveLength(1);
  await expect.element(field).toHaveValue(' Anna ');
  answer = () => Promise.resolve(true);
  await userEvent.keyboard('{Enter}');
  await expect.element(edit).toHaveFocus();
  // Both attempts sent the name without the spaces around it.
  expect(wanted).toEqual(['Anna', 'Anna']);
});

test("doesn't scroll back to a name that is saved after the user has scrolled on", async () => {
  // Replaced by the promise's resolve function once rename is called, so it must not be called
  // before Enter is pressed.
  let finishSaving = (_isSaved: boolean) => {};
  const rename = () => new Promise<boolean>((resolve) => (finishSaving = resolve));
  renderElement(
    <div style={{ height: 3 * innerHeight }}>
      <SpeakerRenameContext value={() => rename}>
        <SpeakerNameControl name="Ann" speakerId="a" />
      </SpeakerRenameContext>
    </div>,
  );
  await page.getByRole('button').click();
  await userEvent.keyboard('Bo{Enter}');
  // Has to happen while the save is pending. The button then gets the focus outside the visible
  // area, where focusing would normally make the browser scroll to it.
  scrollTo(0, innerHeight);
  finishSaving(true);
  await expect.element(page.getByRole('button')).toHaveFocus();
  expect(scrollY).toBe(innerHeight);
});
