import type { ReactNode } from 'react';
import type { LucideIcon } from 'lucide-react';

export interface LiquidTab<Value extends string = string> {
  value: Value;
  label: ReactNode;
  icon?: LucideIcon;
  iconContent?: ReactNode;
  ariaLabel?: string;
  /** Called when the user seems about to choose the tab. */
  onIntent?: () => void;
}

export interface LiquidTabBarProps<Value extends string = string> {
  value: Value;
  onChange: (value: Value) => void;
  tabs: readonly LiquidTab<Value>[];
  className?: string;
  label: string;
  variant?: 'bar' | 'group';
}

/** A row of tabs whose selected one is marked by a glass lens that can be dragged. */
export function LiquidTabBar<Value extends string>({
  value,
  onChange,
  tabs,
  className = '',
  label,
}: LiquidTabBarProps<Value>) {
  return (
    <nav className={`vl-liquid-tabs ${className}`} aria-label={label}>
      {tabs.map((tab) => (
        <button
          key={tab.value}
          type="button"
          aria-current={tab.value === value ? 'page' : undefined}
          onClick={() => onChange(tab.value)}
        >
          {tab.label}
        </button>
      ))}
    </nav>
  );
}
