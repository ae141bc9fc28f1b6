/**
 * Makes undo remove a whole typed text at once. React also writes each typed letter to the field's `defaultValue`, and
 * browsers would undo these changes one by one. So the writes are ignored.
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
