/**
 * Makes undo remove a whole typed text at once. React writes each typed letter to `defaultValue`, and browsers would
 * undo these writes one by one.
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
