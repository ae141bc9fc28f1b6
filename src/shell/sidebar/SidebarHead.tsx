/*
 * Draws the top of the sidebar, with the brand and the toggle stacked when collapsed and side by
 * side otherwise. The component keeps no open state: a click runs the shared `toggleSidebar`
 * command, and the new state comes back through `collapsed`.
 */
import type { Ref } from 'react';
import { formatShortcut } from '#features/assistant/chat/shortcuts.ts';
import { cn } from '#ui/base/cn.ts';
import { Tooltip } from '#ui/base/Tooltip.tsx';
import { BrandLockup } from '#ui/brand/BrandLockup.tsx';
import { BrandTile } from '#ui/brand/BrandTile.tsx';
import { useTranslation } from '#texts/texts.ts';
import { PanelLeftIcon } from '#ui/icons/icons.ts';
import { toggleSidebar } from '../commands/commands.ts';
import { usePlace } from '../commands/place.ts';

interface SidebarHeadProps {
  collapsed: boolean;
  mobile: boolean;
  /**
   * Gives the caller the button element, for example to move the focus to it.
   */
  toggleRef: Ref<HTMLButtonElement>;
}

/** The brand, and the button that opens and closes the sidebar. */
export function SidebarHead({ collapsed, mobile, toggleRef }: SidebarHeadProps) {
  const { t } = useTranslation();
  const place = usePlace();
  // Describes the coming action, so it changes together with `aria-pressed`. On phones `!mobile &&
  // label` passes `false` to the tooltip, while `aria-label` keeps the text.
  const label = t(collapsed ? 'ui2.shell.sidebar.expand' : 'ui2.shell.sidebar.collapse');
  return (
    <header
      className={cn(
        'flex shrink-0 items-center justify-between',
        collapsed ? 'flex-col gap-2 pt-3' : 'h-13 pr-2 pl-4',
      )}
    >
      {collapsed ? <BrandTile size={22} /> : <BrandLockup />}
      <Tooltip label={!mobile && label} shortcut={formatShortcut(toggleSidebar.keys!)}>
        <button
          ref={toggleRef}
          type="button"
          aria-label={label}
          aria-pressed={!collapsed}
          className="grid size-8 place-items-center rounded-md text-muted transition-colors hover:bg-ink/5 hover:text-ink pointer-coarse:size-11"
          onClick={() => toggleSidebar.run(place)}
        >
          <PanelLeftIcon size={17} strokeWidth={1.7} />
        </button>
      </Tooltip>
    </header>
  );
}
