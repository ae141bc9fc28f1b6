/*
 * Draws the frame of the classic sidebar, while the caller supplies the notifications, the rows
 * and the footer as nodes. `collapsed` decides the layout of the whole column, from its width to
 * the direction of the header. The component keeps no state of its own: the button calls
 * `onToggle` and the resize handle calls `resize.onWidthChange`, so the column changes when the
 * caller passes new props.
 */
import type { ReactNode } from 'react';
import { useTranslation } from '#i18n/texts.ts';
import { Button } from '#ui/base/Button.tsx';
import { cn } from '#ui/base/cn.ts';
import { BrandLockup } from '#ui/brand/BrandLockup.tsx';
import { BrandTile } from '#ui/brand/BrandTile.tsx';
import { ResizeHandle } from '#ui/geometry/ResizeHandle.tsx';
import { PanelLeftCloseIcon, PanelLeftOpenIcon } from '#ui/icons/icons.ts';
import { appSidebarWidth } from './appSidebarWidth.ts';
import type { SidebarWidth } from './useSidebarWidth.ts';

/**
 * The lockup doesn't fit into the collapsed column of 56 pixels, so a tile of 26 pixels replaces
 * it. The wrapper has the role of an image, so that screen readers announce the tile by its label.
 */
function Brand({ collapsed }: { collapsed: boolean }) {
  if (!collapsed) return <BrandLockup />;
  return (
    <span role="img" aria-label="Vorlane">
      <BrandTile size={26} />
    </span>
  );
}

export interface AppSidebarProps {
  collapsed: boolean;
  onToggle: () => void;
  notifications: ReactNode;
  footer: ReactNode;
  /**
   * Used while the sidebar is expanded. The collapsed column has a fixed width and no resize
   * handle, so the chosen width stays untouched until the sidebar opens again.
   */
  resize: SidebarWidth;
  className?: string;
  children: ReactNode;
}

/** Shows the column of the classic sidebar: a header, the rows and a footer. */
export function AppSidebar({
  collapsed,
  onToggle,
  notifications,
  footer,
  resize,
  className,
  children,
}: AppSidebarProps) {
  const { t } = useTranslation();
  // The label names what a click will do, whereas `aria-expanded` tells the current state. Both
  // have to follow `collapsed`.
  const toggleLabel = t(collapsed ? 'nav.expandSidebar' : 'nav.collapseSidebar');
  const ToggleIcon = collapsed ? PanelLeftOpenIcon : PanelLeftCloseIcon;
  return (
    <aside
      data-hints="beside"
      aria-label="Vorlane"
      style={{ width: collapsed ? appSidebarWidth.collapsed : resize.width }}
      className={cn(
        'relative flex shrink-0 flex-col border-r border-line has-[[aria-expanded=true][aria-haspopup]]:z-50',
        className,
      )}
    >
      <header
        className={cn('flex items-center py-3', collapsed ? 'flex-col gap-2' : 'gap-1 pr-3 pl-4.5')}
      >
        <Brand collapsed={collapsed} />
        <span className={cn('flex items-center gap-1', collapsed ? 'flex-col' : 'ml-auto')}>
          {notifications}
          <Button
            variant="ghost"
            size="icon-sm"
            aria-label={toggleLabel}
            aria-expanded={!collapsed}
            tooltip
            onClick={onToggle}
          >
            <ToggleIcon size={18} strokeWidth={1.7} />
          </Button>
        </span>
      </header>
      <nav
        aria-label="Vorlane"
        className="flex min-h-0 flex-1 flex-col gap-0.5 overflow-y-auto px-1.5 pb-3"
      >
        {children}
      </nav>
      <footer
        className={cn(
          'pb-[max(0.5rem,env(safe-area-inset-bottom))]',
          collapsed ? 'px-1.5' : 'px-2.5',
        )}
      >
        {footer}
      </footer>
      {!collapsed && (
        <ResizeHandle
          edge="end"
          width={resize.width}
          min={resize.minWidth}
          max={resize.maxWidth}
          keyStep={8}
          label={t('nav.resizeSidebar')}
          onResize={resize.onWidthChange}
          onReset={() => resize.onWidthChange(appSidebarWidth.default)}
        />
      )}
    </aside>
  );
}
