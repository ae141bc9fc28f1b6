const toastAt = (target: EventTarget | null): HTMLElement | undefined =>
  target instanceof HTMLElement && target.closest('[data-sonner-toaster]') ? target : undefined;

/** An open window takes the focus back from everything outside it, but not from a toast. */
function keepFocus(event: FocusEvent): void {
  const entered = event.type === 'focusin' ? event.target : event.relatedTarget;
  if (toastAt(entered)) event.stopPropagation();
}

/** Escape leads from a toast back to where the user was, and closes nothing else. */
function leaveByKey(event: KeyboardEvent): void {
  const toast = event.key === 'Escape' && toastAt(event.target);
  if (!toast) return;
  event.stopPropagation();
  toast.blur();
}

/** Lets the keyboard use toasts while a window is open. Gives what ends it. */
export function openToastsToKeyboard(): () => void {
  // Windows listen on the document: this hears of it first.
  document.body.addEventListener('focusin', keepFocus);
  document.body.addEventListener('focusout', keepFocus);
  window.addEventListener('keydown', leaveByKey, true);
  return () => {
    document.body.removeEventListener('focusin', keepFocus);
    document.body.removeEventListener('focusout', keepFocus);
    window.removeEventListener('keydown', leaveByKey, true);
  };
}
