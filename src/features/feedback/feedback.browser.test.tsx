/*
 * Checks in a real browser that the dialog doesn't lose text, neither on closing nor during a
 * request. Both tests render it through `show` and share the `onClose` mock.
 */
import { beforeAll, expect, test, vi } from 'vitest';
import { page } from 'vitest/browser';
import { renderElement } from '#base/testing/renderElement.ts';
import { service } from '#base/testing/service.ts';
import { setLanguage } from '#i18n/languages.ts';
import { storeTokens } from '#transport/session/tokens.ts';
import { ToastProvider } from '#ui/toast/ToastProvider.tsx';
import { FeedbackDialog } from './FeedbackDialog.tsx';

const onClose = vi.fn<() => void>();
const show = (open: boolean) =>
  renderElement(
    <ToastProvider>
      <FeedbackDialog open={open} onClose={onClose} />
    </ToastProvider>,
  );
/**
 * The text area comes before the contact field, so it is the first textbox.
 */
const content = page.getByRole('textbox').first();

beforeAll(async () => {
  // The second test finds the button by its English name.
  await setLanguage('en');
  storeTokens(await service.signIn());
});

test('keeps unsent text in the closed window, but the browser asks only while the window is open', async () => {
  // `dispatchEvent` returns false when a listener has prevented the default of a cancelable event.
  // For `beforeunload` this means that the browser would ask.
  const asksToStay = () => !dispatchEvent(new Event('beforeunload', { cancelable: true }));
  show(true);
  await content.fill('The sound is too quiet.');
  expect(asksToStay()).toBe(true);
  show(false);
  await expect.element(content).not.toBeInTheDocument();
  expect(asksToStay()).toBe(false);
  show(true);
  await expect.element(content).toHaveValue('The sound is too quiet.');
});

test('keeps text that the user types while the feedback is being sent', async () => {
  show(true);
  const send = page.getByRole('button', { name: 'Send' });
  await content.fill('The sound is too quiet.');
  // The request must be held before the click, or it could finish before the text is extended.
  await service.hold('POST /feedback');
  await send.click();
  await content.fill('The sound is too quiet. And the timer jumps.');
  await service.release();
  // The sent sentence and the space after it are gone, and only the new sentence remains for the
  // second click.
  await expect.element(content).toHaveValue('And the timer jumps.');
  expect(onClose).not.toHaveBeenCalled();
  await send.click();
  await expect.poll(() => onClose.mock.calls).toHaveLength(1);
});
