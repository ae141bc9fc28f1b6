import { isTextInput } from './isTextInput.ts';

const composers = '.vl-u2-thread-composer__input, .vl-chat-composer textarea';

/**
 * Moves the focus to the chat composer on the page, unless the user is typing elsewhere. On a touch screen, the keyboard
 * stays closed until the user taps the composer, because it would cover the answer.
 */
export function focusComposer({ delay = 0 }: { delay?: number } = {}): void {
  if (delay) setTimeout(focusNow, delay);
  else requestAnimationFrame(() => requestAnimationFrame(focusNow));
}

function focusNow() {
  const composer = [...document.querySelectorAll<HTMLTextAreaElement>(composers)].find(
    (candidate) => candidate.getClientRects().length > 0 && !candidate.disabled,
  );
  const focused = document.activeElement;
  if (!composer || composer === focused) return;
  if (isTextInput(focused) && !focused.closest('[role="dialog"]')) return;
  if (matchMedia('(pointer: coarse)').matches) composer.inputMode = 'none';
  composer.focus({ preventScroll: true });
  composer.setSelectionRange(composer.value.length, composer.value.length);
}
