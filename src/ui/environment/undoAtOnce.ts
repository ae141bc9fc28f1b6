/**
 * React notes each typed letter in the field's `defaultValue`, too. Browsers take that for a change of its own, and undo
 * then takes back one letter at a time.
 */
export function undoAtOnce(): void {
  window.addEventListener('focusin', ({ target }) => {
    if (!(target instanceof HTMLTextAreaElement || target instanceof HTMLInputElement)) return;
    Object.defineProperty(target, 'defaultValue', {
      configurable: true,
      get: () => target.value,
      set() {},
    });
  });
}
