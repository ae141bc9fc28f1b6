import { Tooltip as Hint } from 'radix-ui';
import type { FocusEvent, ReactElement, ReactNode } from 'react';
import { useSheetContainer } from '#ui/sheet/sheetContainer.ts';
import { cn } from './cn.ts';

export interface TooltipProps {
  /** The text shown; false or an empty text shows none. */
  label?: ReactNode;
  shortcut?: string;
  contentClassName?: string;
  children: ReactElement;
}

// Focus that comes back after a mouse click is not a question about the button.
function ignoreSilentFocus(event: FocusEvent) {
  if (!event.currentTarget.matches(':focus-visible')) event.preventDefault();
}

/** Names its one child on hover and on focus from the keyboard. */
export function Tooltip({ label, shortcut, contentClassName, children }: TooltipProps) {
  const container = useSheetContainer();
  if (!label) return children;
  return (
    <Hint.Provider delayDuration={350}>
      <Hint.Root>
        <Hint.Trigger asChild onFocus={ignoreSilentFocus}>
          {children}
        </Hint.Trigger>
        <Hint.Portal container={container}>
          <Hint.Content
            sideOffset={6}
            collisionPadding={8}
            className={cn(
              'vl-tooltip vl-pop pointer-events-none z-110 flex max-w-72 items-center gap-2 rounded-sm bg-ink px-2 py-1 text-xs text-bg shadow-md',
              contentClassName,
            )}
          >
            {label}
            {shortcut && <kbd className="font-sans opacity-70">{shortcut}</kbd>}
          </Hint.Content>
        </Hint.Portal>
      </Hint.Root>
    </Hint.Provider>
  );
}
