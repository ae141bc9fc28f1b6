/**
 * Focuses an invisible field that takes the typed text until the editor has loaded. Touch devices open their keyboard
 * only if a field gets the focus while the tap is handled.
 */
export function holdTouchKeyboard(y: number): void {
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
  field.addEventListener('compositionstart', () => (field.dataset.composing = ''));
  field.addEventListener('compositionend', () => delete field.dataset.composing);
  field.addEventListener('blur', () =>
    // Wait, because browsers also fire `blur` while a field is being removed, and removing the field again would throw
    // an error.
    queueMicrotask(() => {
      const hasLeft = document.activeElement !== field;
      // A field with text stays, because the editor still has to take the text.
      if (hasLeft && !field.value) field.remove();
    }),
  );
  document.body.append(field);
  field.focus({ preventScroll: true });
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

const holds = () => [...document.querySelectorAll<HTMLTextAreaElement>('[data-vl-keyboard-hold]')];

function take(fields: HTMLTextAreaElement[]): string {
  for (const field of fields) field.remove();
  return fields.map(({ value }) => value).join('');
}

/** Removes the fields, and returns the text that was typed while the editor was loading. */
export const releaseKeyboardHolds = (): string => take(holds());

/**
 * Removes all fields except the newest. Returns the text that was typed for an earlier editor that hadn't loaded yet.
 */
export const releaseEarlierHolds = (): string => take(holds().slice(0, -1));
