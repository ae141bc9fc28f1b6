import type { ReactNode } from 'react';
import { cn } from '#ui/base/cn.ts';
import { ResizeHandle } from '#ui/geometry/ResizeHandle.tsx';
import { useTranslation } from '#texts/texts.ts';
import { shellSidebarWidth } from '../layout/prefs.ts';
import { useShellLayoutStore } from '../layout/shellLayoutStore.ts';

interface SidebarColumnProps {
  collapsed: boolean;
  /** Lies over the page, not beside it. */
  floating?: boolean;
  children: ReactNode;
}

/** The column that holds the sidebar. It alone follows the width, so that resizing draws nothing else. */
export function SidebarColumn({ collapsed, floating = false, children }: SidebarColumnProps) {
  const { t } = useTranslation();
  const narrow = useShellLayoutStore(({ tablet }) => tablet);
  const kept = useShellLayoutStore(({ sidebarWidth }) => sidebarWidth);
  const { setSidebarWidth } = useShellLayoutStore.getState();
  const expanded = narrow ? shellSidebarWidth.default : kept;
  return (
    <aside
      data-hints="beside"
      aria-label={t('ui2.shell.sidebar.label')}
      style={{
        width: collapsed
          ? shellSidebarWidth.collapsed
          : // Wider where the user reads in a larger type.
            `max(${expanded}px, ${shellSidebarWidth.min / 16}rem)`,
      }}
      className={cn(
        'flex shrink-0 flex-col border-r border-line text-sm',
        // On a phone that lies on its side, the icons are higher than the window.
        collapsed && 'overflow-y-auto overscroll-contain [scrollbar-width:none]',
        floating ? 'fixed inset-y-0 left-0 z-60 bg-panel shadow-xl' : 'relative bg-surface/50',
      )}
    >
      {children}
      {!collapsed && !narrow && (
        <ResizeHandle
          edge="end"
          width={kept}
          min={shellSidebarWidth.min}
          max={shellSidebarWidth.max}
          label={t('ui2.shell.sidebar.resize')}
          onResize={setSidebarWidth}
          onReset={() => setSidebarWidth(shellSidebarWidth.default)}
        />
      )}
    </aside>
  );
}
