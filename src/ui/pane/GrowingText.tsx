import type { ReactNode, RefObject, WheelEventHandler } from 'react';
import { cn } from '#ui/base/cn.ts';

export interface GrowingTextProps {
  scrollRef: RefObject<HTMLDivElement | null>;
  onScroll: () => void;
  onWheelCapture: WheelEventHandler;
  className?: string;
  children: ReactNode;
}

/** The scrolling part of a live pane, in which text is added at the end. */
export const GrowingText = ({
  scrollRef,
  onScroll,
  onWheelCapture,
  className,
  children,
}: GrowingTextProps) => (
  <div
    ref={scrollRef}
    tabIndex={0}
    className={cn(
      'min-h-0 flex-1 overflow-y-auto overscroll-contain px-4 pb-4 outline-offset-[-2px]',
      className,
    )}
    onScroll={onScroll}
    onWheelCapture={onWheelCapture}
  >
    {children}
  </div>
);
