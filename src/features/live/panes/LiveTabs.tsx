import type { ReactNode } from 'react';
import { SegmentedTabs } from '#ui/form/SegmentedTabs.tsx';

interface LiveTabsProps<Value extends string> {
  value: Value;
  onChange: (value: Value) => void;
  tabs: readonly { value: Value; label: ReactNode; meta?: ReactNode }[];
  label: string;
}

/** Chooses which pane is seen where there is room for one. */
export const LiveTabs = <Value extends string>({
  value,
  onChange,
  tabs,
  label,
}: LiveTabsProps<Value>) => (
  <SegmentedTabs
    // The longer word gets more room. On the smallest phones it takes two lines, whole words on each.
    sizing="content"
    className="min-w-0 flex-1 *:min-w-min *:grow *:px-2 *:leading-tight *:hyphens-manual *:wrap-normal"
    value={value}
    onChange={onChange}
    label={label}
    tabs={tabs.map((tab) => ({
      value: tab.value,
      label: (
        <>
          {tab.label}
          {tab.meta && <small className="text-xs text-faint">{tab.meta}</small>}
        </>
      ),
    }))}
  />
);
