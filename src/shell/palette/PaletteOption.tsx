/*
 * Draws one result of the palette as a button with the role of an option. The row holds no state:
 * its parent says whether it is active, and learns through callbacks that the pointer moved over
 * it or that it was clicked.
 */
import { formatShortcut } from '#features/assistant/chat/shortcuts.ts';
import {
  CalendarIcon,
  CornerDownLeftIcon,
  FolderIcon,
  type IconComponent,
  MessageSquareIcon,
  MessageSquarePlusIcon,
  SquareArrowOutUpRightIcon,
  ZapIcon,
} from '#ui/icons/icons.ts';
import type { PaletteItem } from './paletteItem.ts';

/**
 * The Record type makes a group without an icon a compile error.
 */
const groupIcons: Record<PaletteItem['group'], IconComponent> = {
  threads: MessageSquareIcon,
  projects: FolderIcon,
  meetings: CalendarIcon,
  commands: ZapIcon,
  navigation: SquareArrowOutUpRightIcon,
  ask: MessageSquarePlusIcon,
};

interface PaletteOptionProps {
  id: string;
  item: PaletteItem;
  active: boolean;
  /**
   * Runs on every pointer movement over the row, not just on entry, so it may be called many times
   * for a row that is already active.
   */
  onPoint: () => void;
  onRun: () => void;
}

export function PaletteOption({ id, item, active, onPoint, onRun }: PaletteOptionProps) {
  const { group, title, subtitle, shortcut } = item;
  // An item's own icon wins over the icon of its group.
  const Icon = item.icon ?? groupIcons[group];
  return (
    <button
      type="button"
      id={id}
      // oxlint-disable-next-line jsx-a11y/prefer-tag-over-role
      role="option"
      tabIndex={-1}
      aria-selected={active}
      className="flex min-h-9 w-full scroll-my-8 items-center gap-3 rounded-md px-2.5 py-1.5 text-start aria-selected:bg-surface pointer-coarse:min-h-11"
      onPointerMove={onPoint}
      onClick={onRun}
    >
      <Icon size={16} strokeWidth={1.8} className="shrink-0 text-muted" />
      <span className="flex min-w-0 flex-1 items-baseline gap-2">
        <span className={group === 'ask' ? 'line-clamp-2 wrap-anywhere' : 'truncate'}>{title}</span>
        {subtitle && (
          <span className="min-w-18 flex-1 truncate text-xs text-faint">{subtitle}</span>
        )}
      </span>
      {shortcut && (
        <kbd className="shrink-0 rounded-sm border border-line px-1.5 font-sans text-xs text-muted pointer-coarse:hidden">
          {formatShortcut(shortcut)}
        </kbd>
      )}
      {active && !shortcut && (
        <CornerDownLeftIcon size={14} className="shrink-0 text-faint pointer-coarse:hidden" />
      )}
    </button>
  );
}
