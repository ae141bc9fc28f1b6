import { isSecondPress } from '#ui/environment/secondPress.ts';

/**
 * Closes a dialog after a press outside, except on a toast or the scroll bar. The second press of the double click that
 * opened the dialog doesn't count, either.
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
