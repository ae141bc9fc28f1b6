import * as Panels from 'radix-ui/tabs';
import type { ComponentProps, SyntheticEvent } from 'react';
import { cn } from './cn.ts';

function List({ className, ...attributes }: ComponentProps<typeof Panels.List>) {
  return (
    <Panels.List
      {...attributes}
      className={cn(
        'vl-tabs flex gap-3 overflow-x-auto shadow-[inset_0_-1px_0_rgb(var(--vl-line))] [scrollbar-width:none]',
        className,
      )}
    />
  );
}

/** Marks a tab that was pressed with the pointer, so that its focus ring can be hidden. */
const noteWhetherPressed = ({ currentTarget, type }: SyntheticEvent<HTMLElement>) =>
  void currentTarget.toggleAttribute('data-pressed', type === 'pointerdown');

function Trigger({ className, ...attributes }: ComponentProps<typeof Panels.Trigger>) {
  return (
    <Panels.Trigger
      {...attributes}
      onPointerDown={noteWhetherPressed}
      onKeyDown={noteWhetherPressed}
      onBlur={noteWhetherPressed}
      className={cn(
        'vl-tabs__tab flex h-10 shrink-0 items-center gap-2 rounded-t-sm border-b-2 border-transparent px-1 text-sm font-medium text-muted transition-colors hover:text-ink focus-visible:-outline-offset-2 data-pressed:outline-none disabled:opacity-45 data-[state=active]:border-accent data-[state=active]:text-ink',
        className,
      )}
    />
  );
}

interface ContentProps extends ComponentProps<typeof Panels.Content> {
  /** Keeps the panel in the document, but hidden, while another panel is shown. */
  keepMounted?: boolean;
}

function Content({ keepMounted = false, className, ...attributes }: ContentProps) {
  return (
    <Panels.Content
      {...attributes}
      forceMount={keepMounted || undefined}
      className={cn('data-[state=inactive]:hidden', className)}
    />
  );
}

/** Tabs with panels. For a row of choices without panels, use `SegmentedTabs`. */
export const Tabs = { Root: Panels.Root, List, Trigger, Content };
