import { type ReactNode, type RefObject, useEffect, useEffectEvent, useRef } from 'react';
import { cn } from '#ui/base/cn.ts';
import { dockBottomGap } from './dockBottomGap.ts';
import { useDockDrag } from './useDockDrag.ts';

interface FloatingDockProps {
  label: string;
  /** In the hint over the button; else the label. */
  title?: string;
  /** Stands beside the button, on the side away from the edge. */
  hint?: ReactNode;
  liftedForTabs: boolean;
  liftedForComposer?: boolean;
  /** Says how high it rests until it is dragged. */
  restingClass: string;
  className?: string;
  /** It keeps its place while it cannot be seen. */
  invisible?: boolean;
  buttonRef?: RefObject<HTMLButtonElement | null>;
  /** In pixels: what stays free below it, where neither tabs nor a composer lie there. */
  bottomGap?: number;
  /** The window that the button opens and closes. */
  panel?: { id: string; open: boolean };
  onOpen: () => void;
  onDraggingChange?: (dragging: boolean) => void;
  children: ReactNode;
}

/** A button that floats over the pages, where the user has put it. */
export function FloatingDock({
  label,
  title = label,
  hint,
  liftedForTabs,
  liftedForComposer = false,
  restingClass,
  className,
  invisible = false,
  buttonRef,
  bottomGap = 24,
  panel,
  onOpen,
  onDraggingChange,
  children,
}: FloatingDockProps) {
  const frameRef = useRef<HTMLButtonElement>(null);
  const button = buttonRef ?? frameRef;
  const { side, top, dragPoint, dragging, isClickSuppressed, handlers } = useDockDrag({
    frameRef: button,
    bottomGap: () => dockBottomGap({ onWidePage: bottomGap, liftedForTabs, liftedForComposer }),
  });
  const tellDragging = useEffectEvent(() => onDraggingChange?.(dragging));
  useEffect(() => tellDragging(), [dragging]);

  return (
    <div
      data-side={side}
      data-dragging={dragging || undefined}
      style={dragPoint ? { ...dragPoint } : { top, [side]: 20 }}
      className={cn(
        'pointer-events-none fixed z-60 flex max-w-[calc(100vw-40px)] flex-wrap items-center justify-end gap-2',
        side === 'left' && 'flex-row-reverse',
        invisible && 'invisible',
        top === undefined && !dragging && restingClass,
      )}
    >
      <div className={dragging ? 'hidden' : 'contents'}>{hint}</div>
      <button
        ref={button}
        {...handlers}
        type="button"
        aria-label={label}
        aria-haspopup={panel && 'dialog'}
        aria-expanded={panel?.open}
        aria-controls={panel?.id}
        data-tooltip={title}
        className={cn(
          'pointer-events-auto shrink-0 touch-none select-none',
          dragging ? 'cursor-grabbing' : 'cursor-pointer',
          className,
        )}
        onClick={() => {
          if (!isClickSuppressed()) onOpen();
        }}
      >
        {children}
      </button>
    </div>
  );
}
