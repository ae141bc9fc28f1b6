import { type ReactNode, type RefObject, useEffect, useEffectEvent, useRef } from 'react';
import { cn } from '#ui/base/cn.ts';
import { dockBottomGap } from './dockBottomGap.ts';
import { useDockDrag } from './useDockDrag.ts';

interface FloatingDockProps {
  label: string;
  /** The text of the button's tooltip. The default is the label. */
  title?: string;
  /** Shown beside the button, on the side away from the edge of the window. */
  hint?: ReactNode;
  liftedForTabs: boolean;
  liftedForComposer?: boolean;
  /** The class that sets the vertical position until the user drags the button. */
  restingClass: string;
  className?: string;
  /** Hides the button, but keeps its position. */
  invisible?: boolean;
  buttonRef?: RefObject<HTMLButtonElement | null>;
  /** The free space below the button in the wide layout, in pixels. */
  bottomGap?: number;
  /** The panel that the button opens and closes. */
  panel?: { id: string; open: boolean };
  onOpen: () => void;
  onDraggingChange?: (dragging: boolean) => void;
  children: ReactNode;
}

/** A floating button that the user can drag to another place. */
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
