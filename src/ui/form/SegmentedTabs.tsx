import type { KeyboardEvent, ReactNode } from 'react';
import { cn } from '#ui/base/cn.ts';
import { useSelectionLens } from '#ui/glass/selectionLens.ts';
import { tabForKey, type Choice } from './segmentedKeys.ts';

interface SegmentedTab<Value extends string = string> extends Choice {
  value: Value;
  label: ReactNode;
}

interface SegmentedTabsProps<Value extends string> {
  value: Value;
  onChange: (value: Value) => void;
  tabs: readonly SegmentedTab<Value>[];
  /** Accessible name of the row. */
  label: string;
  disabled?: boolean;
  /** `equal` gives all tabs the same width. With `content`, each tab is as wide as its label. */
  sizing?: 'equal' | 'content';
  idPrefix?: string;
  className?: string;
}

/** A row of tabs, one of which is selected. */
export function SegmentedTabs<Value extends string>({
  value,
  onChange,
  tabs,
  label,
  disabled = false,
  sizing = 'equal',
  idPrefix,
  className,
}: SegmentedTabsProps<Value>) {
  const { bind, lens, litIndex } = useSelectionLens<HTMLDivElement>({
    enabled: !disabled,
    selected: tabs.findIndex((tab) => tab.value === value),
    onSelect: (index) => {
      const tab = tabs[index];
      if (tab && !tab.disabled) onChange(tab.value);
    },
  });

  /**
   * The tab that receives the focus when the user presses Tab: the selected tab, or the first enabled tab if none is
   * selected.
   */
  const focusable = (tabs.find((tab) => tab.value === value) ?? tabs.find((tab) => !tab.disabled))
    ?.value;

  const handleKey = (event: KeyboardEvent<HTMLButtonElement>) => {
    const target = disabled ? undefined : tabForKey(event.key, tabs, value);
    if (!target) return;
    event.preventDefault();
    onChange(target.value);
    const row = event.currentTarget.parentElement!;
    row.querySelectorAll<HTMLElement>('[role="tab"]')[tabs.indexOf(target)]!.focus();
  };

  return (
    <div
      {...bind}
      role="tablist"
      aria-orientation="horizontal"
      aria-label={label}
      className={cn('vl-segmented', sizing === 'content' && 'vl-segmented--content', className)}
      style={
        sizing === 'equal'
          ? { gridTemplateColumns: `repeat(${tabs.length}, minmax(0, 1fr))` }
          : undefined
      }
    >
      {lens}
      {tabs.map((tab, index) => (
        <button
          key={tab.value}
          type="button"
          role="tab"
          id={idPrefix && `${idPrefix}-${tab.value}`}
          aria-selected={tab.value === value}
          tabIndex={tab.value === focusable ? 0 : -1}
          disabled={disabled || tab.disabled}
          className="vl-segmented__tab"
          data-lens-item=""
          data-lit={index === litIndex || undefined}
          onClick={() => onChange(tab.value)}
          onKeyDown={handleKey}
        >
          {tab.label}
        </button>
      ))}
    </div>
  );
}
