import { type MouseEvent, type ReactNode, useEffect, useLayoutEffect, useRef } from 'react';
import { createPortal } from 'react-dom';
import { NavLink, useLocation } from 'react-router';
import { useTranslation } from '#i18n/texts.ts';
import { appRoutes } from '#routing/paths.ts';
import { cn } from '#ui/base/cn.ts';
import { useCloseByEscape } from '#ui/environment/useCloseByEscape.ts';
import { ResizeHandle } from '#ui/geometry/ResizeHandle.tsx';
import { MenuIcon } from '#ui/icons/icons.ts';
import { FloatingSheet } from '#ui/sheet/FloatingSheet.tsx';
import { shellSidebarWidth } from '../layout/prefs.ts';
import { isSidebarCollapsed, useShellLayoutStore } from '../layout/shellLayoutStore.ts';
import { NavIcon } from './classic/NavIcon.tsx';
import { navItems } from './classic/navItems.ts';
import { SidebarContent } from './SidebarContent.tsx';
import { useWorkspaceSidebarModel } from './useWorkspaceSidebarModel.ts';
import { useWorkspaceSides, type WorkspaceSides } from './useWorkspaceSides.ts';
import { WorkspaceModeSwitch } from './WorkspaceModeSwitch.tsx';
import './rows.css';

const buttonLook =
  'grid size-11 shrink-0 place-items-center rounded-md text-muted transition-colors hover:text-ink aria-[current=page]:text-ink';

/** Shows the top bar of phones, with a button that opens the sidebar. */
function MobileTopBar({ sides }: { sides: WorkspaceSides }) {
  const { t } = useTranslation();
  const { setSidebarOverlay } = useShellLayoutStore.getState();
  const { icon: ProfileIcon, labelKey } = navItems.find(({ key }) => key === 'profile')!;
  return (
    <header className="@container flex shrink-0 items-center justify-between border-b border-line px-2 pt-[max(0.375rem,env(safe-area-inset-top))] pb-1.5">
      <button
        type="button"
        aria-label={t('ui2.shell.sidebar.expand')}
        aria-haspopup="dialog"
        className={buttonLook}
        onClick={() => setSidebarOverlay(true)}
      >
        <MenuIcon size={20} strokeWidth={1.7} />
      </button>
      <WorkspaceModeSwitch mode={sides.mode} capturing={sides.recording} onChange={sides.choose} />
      <NavLink to={appRoutes.profile} aria-label={t(labelKey)} className={buttonLook}>
        {({ isActive }) => (
          <NavIcon item="profile" active={isActive} variant="mobile">
            <ProfileIcon size={20} strokeWidth={1.7} />
          </NavIcon>
        )}
      </NavLink>
    </header>
  );
}

interface SidebarColumnProps {
  collapsed: boolean;
  /** Whether the sidebar covers the page instead of being beside it. */
  floating?: boolean;
  children: ReactNode;
}

/**
 * Shows the column around the sidebar's content. Only this component reads the width, so that resizing doesn't render
 * the content again.
 */
function SidebarColumn({ collapsed, floating = false, children }: SidebarColumnProps) {
  const { t } = useTranslation();
  const narrow = useShellLayoutStore(({ tablet }) => tablet);
  const storedWidth = useShellLayoutStore(({ sidebarWidth }) => sidebarWidth);
  const { setSidebarWidth } = useShellLayoutStore.getState();
  const expanded = narrow ? shellSidebarWidth.default : storedWidth;
  return (
    <aside
      data-hints="beside"
      aria-label={t('ui2.shell.sidebar.label')}
      style={{
        width: collapsed
          ? shellSidebarWidth.collapsed
          : // The column is wider if the user has enlarged the text.
            `max(${expanded}px, ${shellSidebarWidth.min / 16}rem)`,
      }}
      className={cn(
        'flex shrink-0 flex-col border-r border-line text-sm',
        // On a phone in landscape format, the icons are higher than the window, so they can be scrolled.
        collapsed && 'overflow-y-auto overscroll-contain [scrollbar-width:none]',
        floating ? 'fixed inset-y-0 left-0 z-60 bg-panel shadow-xl' : 'relative bg-surface/50',
      )}
    >
      {children}
      {!collapsed && !narrow && (
        <ResizeHandle
          edge="end"
          width={storedWidth}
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

const closeOverlay = () => useShellLayoutStore.getState().setSidebarOverlay(false);

/** Closes the sidebar after a click on a link, even if the link leads to the current page. */
function uncoverAfterLink({ target }: MouseEvent) {
  if ((target as Element).closest('a')) useShellLayoutStore.getState().uncoverPage();
}

/** Closes the overlay when the page changes or the user presses Escape. */
function useCloseOverlay(open: boolean) {
  const { pathname, search } = useLocation();
  useEffect(closeOverlay, [pathname, search]);
  useCloseByEscape(open, closeOverlay);
}

/**
 * Keeps the focus on the button that opens and closes the sidebar, although the button is replaced when the sidebar
 * becomes an overlay.
 */
function useToggleFocus(floating: boolean) {
  const toggle = useRef<HTMLButtonElement>(null);
  const wasFloating = useRef(floating);
  useLayoutEffect(() => {
    if (wasFloating.current !== floating && document.activeElement === document.body)
      toggle.current?.focus({ preventScroll: true });
    wasFloating.current = floating;
  }, [floating]);
  return toggle;
}

export interface WorkspaceSidebarProps {
  /** Whether this is a phone. There, a top bar opens the sidebar as a sheet. */
  mobile: boolean;
}

/** Shows the left column of the workspace frame. */
export function WorkspaceSidebar({ mobile }: WorkspaceSidebarProps) {
  const { t } = useTranslation();
  const model = useWorkspaceSidebarModel();
  const sides = useWorkspaceSides();
  const overlay = useShellLayoutStore(({ sidebarOverlay }) => sidebarOverlay);
  const collapsed = useShellLayoutStore(isSidebarCollapsed) && !mobile;
  const floating = overlay && !mobile;
  const toggleRef = useToggleFocus(floating);
  useCloseOverlay(floating);

  const content = (
    <div role="presentation" className="contents" onClick={uncoverAfterLink}>
      <SidebarContent
        model={model}
        sides={sides}
        collapsed={collapsed}
        mobile={mobile}
        toggleRef={toggleRef}
      />
    </div>
  );
  if (mobile) {
    return (
      <>
        <MobileTopBar sides={sides} />
        <FloatingSheet
          open={overlay}
          onClose={closeOverlay}
          placement="left"
          ariaLabel={t('ui2.shell.sidebar.label')}
          width="min(19rem, 88vw)"
        >
          {content}
        </FloatingSheet>
      </>
    );
  }
  if (!floating) return <SidebarColumn collapsed={collapsed}>{content}</SidebarColumn>;
  return (
    <>
      <div className="shrink-0" style={{ width: shellSidebarWidth.collapsed }} />
      {createPortal(
        <>
          <div className="vl-mask z-60" aria-hidden onClick={closeOverlay} />
          <SidebarColumn floating collapsed={false}>
            {content}
          </SidebarColumn>
        </>,
        document.body,
      )}
    </>
  );
}
