const controls =
  'a[href], button, summary, input, select, textarea, label, [role="option"], [role^="menuitem"]';
const longTexts = 'textarea, [contenteditable]:not([contenteditable="false"])';

/** So soon after a press, nobody has read what it has brought. */
const readingTimeMs = 600;
/** In pixels. */
const reach = 24;

interface Press {
  event: MouseEvent;
  control: Element | null;
  look?: string;
}

/** Of each window, as each has a clock of its own. */
const firstPresses = new WeakMap<Document, Press>();

function controlAt(target: Element): Element | null {
  const hit = target.closest(controls);
  return hit?.matches('label') ? (hit as HTMLLabelElement).control : hit;
}

/** By what people tell a control: what it does, is, and is about. Numbers only count what it has done. */
const lookOf = (control: Element) =>
  [
    (control.ariaLabel ?? control.textContent).replaceAll(/[\d.,]+/g, ''),
    control.ariaExpanded,
    control.ariaPressed,
    control.closest('details')?.open,
    control.closest('[data-subject]')?.getAttribute('data-subject'),
    // What it opens takes its time to be drawn.
    control.ownerDocument.location.pathname,
  ].join('\n');

/** Whether a press follows another at the same place, as with a double click. */
export function isSecondPress({ target, timeStamp, clientX, clientY }: MouseEvent): boolean {
  const first = firstPresses.get((target as Element).ownerDocument)?.event;
  if (!first) return false;
  const since = timeStamp - first.timeStamp;
  const distance = Math.hypot(clientX - first.clientX, clientY - first.clientY);
  return since > 0 && since < readingTimeMs && distance < reach;
}

function refuse(event: Event): void {
  event.preventDefault();
  event.stopImmediatePropagation();
}

function pressOnce(event: PointerEvent): void {
  // Keys, and software that presses for somebody.
  if (event.detail === 0 || !event.isTrusted) return;
  const target = event.target as Element;
  const control = controlAt(target);
  const look = control ? lookOf(control) : undefined;
  const first = firstPresses.get(target.ownerDocument);
  const isSame = control === first?.control && look === first.look && !control?.matches('a');
  // A mouse counts its clicks by itself.
  const isAgain = (event.detail > 1 || event.pointerType !== 'mouse') && isSecondPress(event);
  if (isAgain && !isSame) refuse(event);
  else firstPresses.set(target.ownerDocument, { event, control, look });
}

function pressKeyOnce(event: KeyboardEvent): void {
  const isHeld = event.repeat && event.key === 'Enter';
  if (isHeld && !(event.target as Element).closest(longTexts)) refuse(event);
}

/**
 * Many people double-click everything. Their second click presses only what the first one has hit, and only if that still
 * says the same: it answers no question that has just come, and takes nothing back.
 */
export function refuseSecondPresses({ documentElement }: Document): void {
  documentElement.addEventListener('click', pressOnce, { capture: true });
  documentElement.addEventListener('keydown', pressKeyOnce, { capture: true });
}
