import { useId, type ReactElement, type ReactNode } from 'react';
import { createPortal } from 'react-dom';
import * as Slot from 'radix-ui/slot';
import { useSheetContainer } from '#ui/sheet/sheetContainer.ts';
import { cn } from './cn.ts';
import { hintPosition, hintPositionBeside } from './hintPosition.ts';
import { useTooltip } from './useTooltip.ts';

/** Whether the user reads the text on the element itself: it is there, and nothing cuts it off. */
function showsInFull(element: Element, text: string): boolean {
  const holder = [element, ...element.querySelectorAll('*')].findLast(
    ({ textContent }) => textContent === text,
  );
  if (!holder) return false;
  const words = document.createRange();
  words.selectNodeContents(holder);
  const { width } = words.getBoundingClientRect();
  for (let box = holder; ; box = box.parentElement!) {
    if (box.getBoundingClientRect().width < width) return false;
    if (box === element) return width > 0;
  }
}

export interface TooltipProps {
  /** A text is left out where the child shows it in full; false or an empty text shows no hint. */
  label?: ReactNode;
  /** Said after the label, such as what a mark on the child stands for. */
  detail?: string | false;
  shortcut?: string;
  contentClassName?: string;
  children: ReactElement;
}

function place(hint: HTMLElement, anchor: Element): void {
  const size = { width: hint.offsetWidth, height: hint.offsetHeight };
  const { clientWidth, clientHeight } = hint.ownerDocument.documentElement;
  const page = { width: clientWidth, height: clientHeight };
  const target = anchor.getBoundingClientRect();
  const column = anchor.closest('[data-hints="beside"]');
  const { left, top } = column
    ? hintPositionBeside(target, column.getBoundingClientRect(), size, page)
    : hintPosition(target, size, page);
  hint.style.left = `${left}px`;
  hint.style.top = `${top}px`;
}

/** Tells on hover and on focus from the keyboard what its one child does not show. */
export function Tooltip({ label, detail, shortcut, contentClassName, children }: TooltipProps) {
  const id = useId();
  const container = useSheetContainer();
  const { anchor, listeners } = useTooltip();
  if (!label) return children;

  const read = anchor !== undefined && typeof label === 'string' && showsInFull(anchor, label);
  const shown = anchor && (!read || detail || shortcut);
  return (
    <>
      <Slot.Root {...listeners} aria-describedby={shown ? id : undefined}>
        {children}
      </Slot.Root>
      {shown &&
        createPortal(
          <div
            ref={(hint) => {
              if (hint) place(hint, anchor);
            }}
            id={id}
            role="tooltip"
            className={cn(
              'vl-tooltip vl-pop pointer-events-none fixed z-120 flex max-w-72 items-center gap-2 rounded-sm bg-ink px-2 py-1 text-xs wrap-anywhere text-bg shadow-md',
              contentClassName,
            )}
          >
            {!read && label}
            {detail && <span>{detail}</span>}
            {shortcut && <kbd className="shrink-0 font-sans opacity-70">{shortcut}</kbd>}
          </div>,
          container ?? document.body,
        )}
    </>
  );
}
