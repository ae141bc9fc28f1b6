import type { ReactNode } from 'react';
import { formatShortcut } from '#features/assistant/chat/shortcuts.ts';
import { cn } from '#ui/base/cn.ts';
import type { IconComponent } from '#ui/icons/icons.ts';

interface ShellRowProps {
  collapsed: boolean;
  icon: IconComponent;
  label: string;
  /** Keyboard shortcut, for example "Mod+N". */
  shortcut?: string;
  /** Shown at the end of the row. */
  trailing?: ReactNode;
  /** Whether the row's page is open. */
  current?: boolean;
  onClick: () => void;
}

/** Converts "Mod+N" to "Meta+N Control+N", the format of `aria-keyshortcuts`. */
const announced = (shortcut: string): string =>
  ['Meta', 'Control'].map((key) => shortcut.replace('Mod', key)).join(' ');

/** A button that is a row of the workspace sidebar. */
export const ShellRow = ({
  collapsed,
  icon: Icon,
  label,
  shortcut,
  trailing,
  current,
  onClick,
}: ShellRowProps) => (
  <button
    type="button"
    aria-label={collapsed ? label : undefined}
    aria-current={current && 'page'}
    aria-keyshortcuts={shortcut && announced(shortcut)}
    data-tooltip={label}
    data-tooltip-keys={shortcut && formatShortcut(shortcut)}
    className={cn('vl-row', collapsed && 'vl-row--rail')}
    onClick={onClick}
  >
    <Icon size={16} strokeWidth={1.8} className="shrink-0" />
    {!collapsed && (
      <>
        <span className="min-w-0 flex-1 truncate">{label}</span>
        {trailing}
      </>
    )}
  </button>
);
