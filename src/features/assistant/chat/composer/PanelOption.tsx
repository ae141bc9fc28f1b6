/*
 * Draws one row of a popup list as a button that can be clicked but is left out of the tab order.
 */
import { type ReactNode, useEffect, useRef } from 'react';
import { cn } from '#ui/base/cn.ts';

interface PanelOptionProps {
  id: string;
  selected: boolean;
  disabled?: boolean;
  onPick: () => void;
  children: ReactNode;
}

/** Shows an option of a list above the text field. */
export function PanelOption({ id, selected, disabled, onPick, children }: PanelOptionProps) {
  const option = useRef<HTMLButtonElement>(null);
  // Runs when `selected` changes, so moving the selection by keyboard keeps it visible. With
  // `nearest`, a row that is already in view doesn't scroll.
  useEffect(() => {
    if (selected) option.current!.scrollIntoView({ block: 'nearest' });
  }, [selected]);
  return (
    <button
      ref={option}
      type="button"
      id={id}
      role="option"
      tabIndex={-1}
      aria-selected={selected}
      disabled={disabled}
      className={cn('vl-menu-row w-full text-left', selected && 'bg-surface')}
      onClick={onPick}
    >
      {children}
    </button>
  );
}
