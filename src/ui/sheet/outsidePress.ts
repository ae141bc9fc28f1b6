import { isSecondPress } from '#ui/environment/secondPress.ts';

/**
 * Keeps a dialog open after a press on a toast or on the scroll bar, and after the second press of the double click
 * that opened the dialog.
 */
export function keepOpenForToasts(press: CustomEvent<{ originalEvent: PointerEvent }>): void {
  const { originalEvent } = press.detail;
  const { target, offsetX } = originalEvent;
  const element = target as HTMLElement;
  if (
    element.closest('.vl-toaster') ||
    offsetX > element.clientWidth ||
    isSecondPress(originalEvent)
  )
    press.preventDefault();
}
