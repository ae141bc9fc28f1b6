import { tooltipPosition, tooltipPositionBeside } from './tooltipPosition.ts';

/** Whether the element shows the whole text, without any part being cut off or hidden by a font size of 0. */
function showsInFull(element: Element, text: string): boolean {
  const holder = [element, ...element.querySelectorAll('*')].findLast(
    ({ textContent }) => textContent === text,
  );
  if (!holder || getComputedStyle(holder).fontSize === '0px') return false;
  const words = document.createRange();
  words.selectNodeContents(holder);
  const { width } = words.getBoundingClientRect();
  const lastLine = [...words.getClientRects()].at(-1);
  if (!lastLine) return false;
  const middle = lastLine.top + lastLine.height / 2;
  for (let box: Element | null = holder; box; box = box.parentElement) {
    if (getComputedStyle(box).overflow === 'visible') continue;
    const edges = box.getBoundingClientRect();
    if (edges.width < width || edges.bottom < middle) return false;
  }
  return width > 0;
}

declare module 'react' {
  interface HTMLAttributes<T> {
    /** The text of the tooltip. Left out if the element itself shows the whole text. */
    'data-tooltip'?: string;
    /** Text that follows the text of `data-tooltip`, such as the meaning of a badge on the element. */
    'data-tooltip-detail'?: string;
    /** A keyboard shortcut, such as "⌘K". */
    'data-tooltip-keys'?: string;
  }
}

/**
 * How long the mouse must rest on an element before its tooltip appears. If another tooltip was visible just before,
 * the next one appears at once.
 */
const delayMs = 350;

const hintedAt = (target: EventTarget | null) =>
  (target as Element | null)?.closest<HTMLElement>('[data-tooltip]');

function placeHint(hint: HTMLElement, anchor: Element): void {
  const size = { width: hint.offsetWidth, height: hint.offsetHeight };
  const { clientWidth, clientHeight } = hint.ownerDocument.documentElement;
  const page = { width: clientWidth, height: clientHeight };
  const target = anchor.getBoundingClientRect();
  const column = anchor.closest('[data-hints="beside"]');
  const { left, top } = column
    ? tooltipPositionBeside(target, column.getBoundingClientRect(), size, page)
    : tooltipPosition(target, size, page);
  hint.style.left = `${left}px`;
  hint.style.top = `${top}px`;
}

/** Shows tooltips in a page, for the element under the mouse and for the element that gets the focus by keyboard. */
export function showTooltips(page: Document): void {
  const hint = page.createElement('div');
  hint.id = 'vl-tooltip';
  hint.role = 'tooltip';
  hint.className =
    'vl-pop pointer-events-none fixed z-120 flex w-max max-w-72 items-center gap-2 overflow-visible rounded-sm bg-ink px-2 py-1 text-xs wrap-anywhere whitespace-pre-line text-bg shadow-md [&>kbd]:shrink-0 [&>kbd]:font-sans [&>kbd]:opacity-70';
  // Popovers are drawn above dialogs and fullscreen elements.
  hint.popover = 'manual';

  /** The element whose tooltip is visible, or will be after the delay. */
  let anchor: HTMLElement | undefined;
  let timer: ReturnType<typeof setTimeout> | undefined;
  let lastHidden = -Infinity;

  const changes = new MutationObserver((changed) => {
    if (!page.contains(anchor!) || changed.some(({ type }) => type === 'attributes')) draw();
  });

  function hide(): void {
    clearTimeout(timer);
    if (hint.isConnected) lastHidden = performance.now();
    if (anchor?.getAttribute('aria-describedby') === hint.id)
      anchor.removeAttribute('aria-describedby');
    anchor = undefined;
    changes.disconnect();
    hint.remove();
  }

  /** Shows the texts that the element doesn't show itself. Without any such text, hides the tooltip. */
  function draw(): void {
    const { tooltip: label, tooltipDetail: detail, tooltipKeys: keys } = anchor!.dataset;
    if (!label || !page.contains(anchor!)) return hide();
    const write = (tag: 'span' | 'kbd', text?: string) =>
      text ? [Object.assign(page.createElement(tag), { textContent: text })] : [];
    const isRead = showsInFull(anchor!, label);
    hint.replaceChildren(
      ...write('span', isRead ? '' : label),
      ...write('span', detail),
      ...write('kbd', keys),
    );
    const said = hint.textContent;
    if (!said) return hide();

    if (!hint.isConnected) {
      page.body.append(hint);
      if ('showPopover' in hint) hint.showPopover();
      changes.observe(page, {
        childList: true,
        subtree: true,
        attributeFilter: ['data-tooltip', 'data-tooltip-detail', 'data-tooltip-keys'],
      });
    }
    const name = anchor!.ariaLabel ?? anchor!.textContent;
    if (!name.includes(said) && !anchor!.hasAttribute('aria-describedby'))
      anchor!.setAttribute('aria-describedby', hint.id);
    placeHint(hint, anchor!);
  }

  function show(next: HTMLElement, wait = 0): void {
    hide();
    anchor = next;
    timer = setTimeout(draw, wait);
  }

  const on = <Type extends keyof DocumentEventMap>(
    type: Type,
    listener: (event: DocumentEventMap[Type]) => void,
  ) => page.addEventListener(type, listener, { capture: true, passive: true });

  on('pointerover', ({ pointerType, target, relatedTarget }) => {
    const next = hintedAt(target);
    if (!next || next === hintedAt(relatedTarget) || pointerType === 'touch') return;
    show(next, performance.now() - lastHidden < delayMs ? 0 : delayMs);
  });
  on('pointerout', ({ target, relatedTarget }) => {
    if (anchor?.contains(target as Node) && !anchor.contains(relatedTarget as Node)) hide();
  });
  // Listen to keys instead of `focusin`, so that no tooltip appears when the page itself moves the focus.
  on('keyup', ({ key, target }) => {
    const next = /^(Tab|Arrow)/.test(key) && hintedAt(target);
    if (next && next !== anchor) show(next);
  });
  on('focusout', ({ target }) => {
    if (anchor?.contains(target as Node)) hide();
  });
  on('keydown', ({ key }) => {
    if (key === 'Escape') hide();
  });
  on('scroll', ({ target }) => {
    if (anchor && (target as Node).contains(anchor)) hide();
  });
  on('pointerdown', hide);
}
