const toastAt = (target: EventTarget | null): HTMLElement | undefined =>
  target instanceof HTMLElement && target.closest('.vl-toaster') ? target : undefined;

/** The element that had the focus before the user moved to a toast. */
let placeBefore: HTMLElement | undefined;

/**
 * Hides the event from an open dialog if the focus moves to a toast. Otherwise, the dialog would take the focus back and
 * select the text of its field, and the next letter would replace this text.
 */
function keepFocus(event: FocusEvent): void {
  const [left, entered] =
    event.type === 'focusin'
      ? [event.relatedTarget, event.target]
      : [event.target, event.relatedTarget];
  if (!toastAt(entered)) return;
  event.stopPropagation();
  if (left instanceof HTMLElement && !toastAt(left)) placeBefore = left;
}

/**
 * Moves the focus to the newest toast on Alt+T, and back to the previous element on Escape. This Escape doesn't also
 * close an open dialog.
 */
function moveByKey(event: KeyboardEvent): void {
  if (event.altKey && event.code === 'KeyT') {
    const toasts = document.querySelectorAll<HTMLElement>('.vl-toast');
    toasts[toasts.length - 1]?.focus();
  }
  const toast = event.key === 'Escape' && toastAt(event.target);
  if (!toast) return;
  event.stopPropagation();
  toast.blur();
  placeBefore?.focus();
}

/** Lets the user reach toasts by keyboard, even while a dialog is open. Several calls have the same effect as one. */
export function openToastsToKeyboard(): void {
  // Listen on the body, so that these listeners are called before those of dialogs, which listen on the document.
  document.body.addEventListener('focusin', keepFocus);
  document.body.addEventListener('focusout', keepFocus);
  window.addEventListener('keydown', moveByKey, true);
}
