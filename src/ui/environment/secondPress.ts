const controls =
  'a[href], button, summary, input, select, textarea, label, [role="option"], [role^="menuitem"]';
const longTexts = 'textarea, [contenteditable]:not([contenteditable="false"])';

/** A user who clicks again within this time can't have read what the first click has changed. */
const readingTimeMs = 600;
/** The largest distance between the two clicks of a double click, in pixels. */
const doubleClickReach = 24;

interface Press {
  event: MouseEvent;
  control: Element | null;
  /** See `meaningOf`. Undefined if the click hit no control. */
  meaning?: string;
}

/**
 * The last accepted click in each document. There is one for each, because event times of different windows can't be
 * compared.
 */
const firstPresses = new WeakMap<Document, Press>();

function controlAt(target: Element): Element | null {
  const hit = target.closest(controls);
  return hit?.matches('label') ? (hit as HTMLLabelElement).control : hit;
}

/**
 * Returns a text that changes when a click on the control would mean something else. Numbers are left out, because a
 * counter changes with each click and still means the same.
 */
const meaningOf = (control: Element) =>
  [
    (control.ariaLabel ?? control.textContent).replaceAll(/[\d.,]+/g, ''),
    control.ariaExpanded,
    control.ariaPressed,
    control.closest('details')?.open,
    control.closest('[data-subject]')?.getAttribute('data-subject'),
    // The page that the click has opened may take some time to render, but the path changes at once.
    control.ownerDocument.location.pathname,
  ].join('\n');

/** Whether a click follows another at the same place within a short time, as in a double click. */
export function isSecondPress({ target, timeStamp, clientX, clientY }: MouseEvent): boolean {
  const first = firstPresses.get((target as Element).ownerDocument)?.event;
  if (!first) return false;
  const since = timeStamp - first.timeStamp;
  const distance = Math.hypot(clientX - first.clientX, clientY - first.clientY);
  return since > 0 && since < readingTimeMs && distance < doubleClickReach;
}

function refuse(event: Event): void {
  event.preventDefault();
  event.stopImmediatePropagation();
}

function pressOnce(event: PointerEvent): void {
  // Ignore clicks that come from the keyboard or from assistive software.
  if (event.detail === 0 || !event.isTrusted) return;
  const target = event.target as Element;
  const control = controlAt(target);
  const meaning = control ? meaningOf(control) : undefined;
  const first = firstPresses.get(target.ownerDocument);
  const isSame = control === first?.control && meaning === first.meaning && !control?.matches('a');
  // Browsers count the clicks of a mouse in `detail`, but not the taps of a finger.
  const isRepeated = (event.detail > 1 || event.pointerType !== 'mouse') && isSecondPress(event);
  if (isRepeated && !isSame) refuse(event);
  else firstPresses.set(target.ownerDocument, { event, control, meaning });
}

function pressKeyOnce(event: KeyboardEvent): void {
  const isHeld = event.repeat && event.key === 'Enter';
  if (isHeld && !(event.target as Element).closest(longTexts)) refuse(event);
}

/**
 * Ignores the second click of a double click if the first click has changed what is under the pointer. Otherwise, the
 * second click could confirm a question that has just appeared.
 */
export function refuseSecondPresses({ documentElement }: Document): void {
  documentElement.addEventListener('click', pressOnce, { capture: true });
  documentElement.addEventListener('keydown', pressKeyOnce, { capture: true });
}
