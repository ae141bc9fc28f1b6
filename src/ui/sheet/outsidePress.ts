/** Lets a press beside a window close it, unless it meant a toast or the scrollbar. */
export function keepOpenForToasts(press: CustomEvent<{ originalEvent: PointerEvent }>): void {
  const { target, offsetX } = press.detail.originalEvent;
  const element = target as HTMLElement;
  if (element.closest('.vl-toaster') || offsetX > element.clientWidth) press.preventDefault();
}
