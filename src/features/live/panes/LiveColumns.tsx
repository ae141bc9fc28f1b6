import type { ReactNode } from 'react';
import { cn } from '#ui/base/cn.ts';
import { GripHorizontalIcon, GripVerticalIcon } from '#ui/icons/icons.ts';
import { dividerThickness, gripLength } from './splitRules.ts';
import type { LiveSplit } from './useLiveSplit.ts';

interface LiveColumnsProps {
  first: ReactNode;
  second: ReactNode;
  /** The accessible name of the divider. */
  label: string;
  split: LiveSplit;
}

/**
 * Shows two panes with a divider that the user can move. The panes are side by side, or one above the other on a phone.
 */
export function LiveColumns({ first, second, label, split }: LiveColumnsProps) {
  const { desktop, fraction, gripFraction } = split;
  const tracks = `minmax(0, ${fraction}fr) ${dividerThickness}px minmax(0, ${1 - fraction}fr)`;
  const grip = desktop
    ? { top: `${gripFraction * 100}%`, height: gripLength, width: dividerThickness }
    : { left: `${gripFraction * 100}%`, width: gripLength, height: dividerThickness };
  const Grip = desktop ? GripVerticalIcon : GripHorizontalIcon;
  return (
    <div
      ref={split.containerRef}
      className="grid h-full min-h-0 min-w-0 flex-1"
      style={desktop ? { gridTemplateColumns: tracks } : { gridTemplateRows: tracks }}
      onPointerMove={split.onPointerMove}
      onPointerUp={split.finishDrag}
      onPointerCancel={split.finishDrag}
    >
      <div className="min-h-0 min-w-0">{first}</div>
      <div
        className={cn(
          'group relative touch-none select-none',
          desktop ? 'cursor-col-resize' : 'cursor-row-resize',
        )}
        onPointerDown={split.onPointerDown}
      >
        <div
          // A separator that can be moved is a control, so it needs a role and must be focusable.
          role="separator"
          tabIndex={0}
          aria-label={label}
          aria-orientation={desktop ? 'vertical' : 'horizontal'}
          aria-valuemin={0}
          aria-valuemax={100}
          aria-valuenow={Math.round(fraction * 100)}
          className={cn(
            'absolute grid cursor-[inherit] place-items-center rounded-full text-faint transition-colors group-hover:bg-surface group-hover:text-ink focus-visible:z-1',
            desktop ? '-translate-y-1/2' : '-translate-x-1/2',
          )}
          style={grip}
          onKeyDown={split.onKeyDown}
        >
          <Grip size={17} />
        </div>
      </div>
      <div className="min-h-0 min-w-0">{second}</div>
    </div>
  );
}
