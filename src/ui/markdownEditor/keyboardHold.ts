import { flushSync } from 'react-dom';
import { sessionGuard } from '#transport/session/generation.ts';
import { isTextInput } from '#ui/environment/isTextInput.ts';

/** Creates a field at a vertical position, so that the browser needn't scroll to it. */
function invisibleField(y: number): HTMLTextAreaElement {
  const field = document.createElement('textarea');
  field.tabIndex = -1;
  field.setAttribute('aria-hidden', 'true');
  field.dataset.vlKeyboardHold = '';
  Object.assign(field.style, {
    position: 'fixed',
    left: '0',
    top: `${Math.max(0, Math.round(y))}px`,
    width: '1px',
    height: '1px',
    opacity: '0',
    // Phones zoom in on a focused field if its font is smaller than 16px.
    fontSize: '16px',
  });
  return field;
}

/**
 * Focuses an invisible field that takes the typed text until the editor has loaded. If the user leaves the field first,
 * `offerText` receives this text.
 */
export function holdTouchKeyboard(y: number, offerText: (text: string) => void): void {
  const field = invisibleField(y);
  const isSignedIn = sessionGuard();
  field.addEventListener('compositionstart', () => (field.dataset.composing = ''));
  field.addEventListener('compositionend', () => delete field.dataset.composing);
  field.addEventListener('blur', () =>
    // Wait, because the editor removes the field right after taking the focus.
    queueMicrotask(() => {
      if (!field.isConnected || document.activeElement === field) return;
      field.remove();
      // After a sign-out, the next user must not see the text.
      if (isSignedIn()) offerText(field.value);
    }),
  );
  document.body.append(field);
  field.focus({ preventScroll: true });
}

/**
 * Calls `open`, which renders an editor. Touch devices open their keyboard only if a field gets the focus while the tap
 * is handled, so the editor is rendered at once. While its code is still loading, an invisible field takes its place.
 */
export function openWithKeyboard(
  y: number,
  open: () => void,
  offerText: (text: string) => void,
): void {
  flushSync(open);
  if (!isTextInput(document.activeElement)) holdTouchKeyboard(y, offerText);
}

export const isKeyboardHold = (element: Element): boolean =>
  element.hasAttribute('data-vl-keyboard-hold');

/**
 * Calls `takeFocus` after an input method has finished its current word in the field. If the field lost the focus
 * before, the word would be split.
 */
export function afterComposing(takeFocus: () => void): void {
  const field = document.querySelector('[data-vl-keyboard-hold][data-composing]');
  if (field) field.addEventListener('compositionend', () => setTimeout(takeFocus), { once: true });
  else takeFocus();
}

/** Removes the field, and returns the text that the user has typed while the editor was loading. */
export function releaseKeyboardHolds(): string {
  const field = document.querySelector<HTMLTextAreaElement>('[data-vl-keyboard-hold]');
  field?.remove();
  return field?.value ?? '';
}
