/**
 * Until the editor has loaded, this invisible field takes what is typed. Touch devices open their keyboard only while a
 * tap is handled, so it has the focus at once.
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
    // With a smaller one, phones zoom in.
    fontSize: '16px',
  });
  field.addEventListener('compositionstart', () => (field.dataset.composing = ''));
  field.addEventListener('compositionend', () => delete field.dataset.composing);
  field.addEventListener('blur', () =>
    // Browsers tell it of a field that is being removed, too, and fail where it is removed meanwhile.
    queueMicrotask(() => {
      const hasLeft = document.activeElement !== field;
      // What was typed into it waits for the editor.
      if (hasLeft && !field.value) field.remove();
    }),
  );
  document.body.append(field);
  field.focus({ preventScroll: true });
}

export const isKeyboardHold = (element: Element): boolean =>
  element.hasAttribute('data-vl-keyboard-hold');

/** A word that is being composed in the field would be torn apart by whoever takes its focus, and so is waited for. */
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

/** Returns what was typed while the editor loaded. */
export const releaseKeyboardHolds = (): string => take(holds());

/** Returns what was typed for a text whose editor has not come before the user went to the next one. */
export const releaseEarlierHolds = (): string => take(holds().slice(0, -1));
