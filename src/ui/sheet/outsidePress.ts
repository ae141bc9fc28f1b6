import { isSecondPress } from '#ui/environment/secondPress.ts';

/** Lets a press beside a window close it, unless it meant a toast, the scrollbar or what has opened the window. */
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
