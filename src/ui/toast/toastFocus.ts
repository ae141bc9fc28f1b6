const toastAt = (target: EventTarget | null): HTMLElement | undefined =>
  target instanceof HTMLElement && target.closest('.vl-toaster') ? target : undefined;

/** Where the user was before they went to a toast. */
let placeBefore: HTMLElement | undefined;

/** An open window takes the focus back from everything outside it, but not from a toast. */
function keepFocus(event: FocusEvent): void {
  const [left, entered] =
    event.type === 'focusin'
      ? [event.relatedTarget, event.target]
      : [event.target, event.relatedTarget];
  if (!toastAt(entered)) return;
  event.stopPropagation();
  if (left instanceof HTMLElement && !toastAt(left)) placeBefore = left;
}

/** Alt and T lead to the newest toast; Escape leads back to where the user was, and closes nothing else. */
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

/** Lets the keyboard use toasts, also while a window is open. Any number of hosts may ask for it. */
export function openToastsToKeyboard(): void {
  // Windows listen on the document: this hears of it first.
  document.body.addEventListener('focusin', keepFocus);
  document.body.addEventListener('focusout', keepFocus);
  window.addEventListener('keydown', moveByKey, true);
}
