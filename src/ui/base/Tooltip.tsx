import { Slot } from 'radix-ui';
import { useId, type ReactElement, type ReactNode } from 'react';
import { createPortal } from 'react-dom';
import { useSheetContainer } from '#ui/sheet/sheetContainer.ts';
import { cn } from './cn.ts';
import { hintPosition } from './hintPosition.ts';
import { useHint } from './useHint.ts';

export interface TooltipProps {
  /** The text shown; false or an empty text shows none. */
  label?: ReactNode;
  shortcut?: string;
  contentClassName?: string;
  children: ReactElement;
}

/** Names its one child on hover and on focus from the keyboard. */
export function Tooltip({ label, shortcut, contentClassName, children }: TooltipProps) {
  const id = useId();
  const container = useSheetContainer();
  const { anchor, listeners } = useHint();
  if (!label) return children;

  const place = (hint: HTMLElement | null) => {
    if (!hint || !anchor) return;
    const size = { width: hint.offsetWidth, height: hint.offsetHeight };
    const pageWidth = hint.ownerDocument.documentElement.clientWidth;
    const { left, top } = hintPosition(anchor.getBoundingClientRect(), size, pageWidth);
    hint.style.left = `${left}px`;
    hint.style.top = `${top}px`;
  };

  return (
    <>
      <Slot.Root {...listeners} aria-describedby={anchor && id}>
        {children}
      </Slot.Root>
      {anchor &&
        createPortal(
          <div
            ref={place}
            id={id}
            role="tooltip"
            className={cn(
              'vl-tooltip vl-pop pointer-events-none fixed z-120 flex max-w-72 items-center gap-2 rounded-sm bg-ink px-2 py-1 text-xs text-bg shadow-md',
              contentClassName,
            )}
          >
            {label}
            {shortcut && <kbd className="font-sans opacity-70">{shortcut}</kbd>}
          </div>,
          container ?? document.body,
        )}
    </>
  );
}
