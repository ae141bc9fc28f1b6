import * as Panel from 'radix-ui/popover';
import type { ComponentProps } from 'react';
import { useSheetContainer } from '#ui/sheet/sheetContainer.ts';
import { cn } from './cn.ts';

// Stops the Escape key here. Otherwise it would also close the dialog around the popover.
const keepEscape = (event: KeyboardEvent) => event.stopPropagation();

function Content({ className, ...attributes }: ComponentProps<typeof Panel.Content>) {
  return (
    <Panel.Portal container={useSheetContainer()}>
      <Panel.Content
        sideOffset={8}
        collisionPadding={12}
        onEscapeKeyDown={keepEscape}
        {...attributes}
        className={cn(
          'vl-popover vl-pop z-110 max-h-(--radix-popover-content-available-height) max-w-[calc(100vw-24px)] overflow-y-auto rounded-lg border border-line bg-panel p-4 text-sm text-ink shadow-lg outline-none',
          className,
        )}
      />
    </Panel.Portal>
  );
}

/** A panel that a button opens. For a panel that follows an input, use `useAnchoredPopover`. */
export const Popover = {
  Root: Panel.Root,
  Trigger: Panel.Trigger,
  Content,
  Close: Panel.Close,
};
