import { type MouseEvent, useEffect, useLayoutEffect, useRef } from 'react';
import { createPortal } from 'react-dom';
import { useLocation } from 'react-router';
import { useTranslation } from '#texts/texts.ts';
import { FloatingSheet } from '#ui/sheet/FloatingSheet.tsx';
import { shellSidebarWidth } from '../layout/prefs.ts';
import { isSidebarCollapsed, useShellLayoutStore } from '../layout/shellLayoutStore.ts';
import { useCloseByEscape } from '#ui/environment/useCloseByEscape.ts';
import { MobileTopBar } from './MobileTopBar.tsx';
import { SidebarColumn } from './SidebarColumn.tsx';
import { SidebarContent } from './SidebarContent.tsx';
import { useWorkspaceSidebarModel } from './useWorkspaceSidebarModel.ts';
import { useWorkspaceSides } from './useWorkspaceSides.ts';
import './rows.css';

const closeOverlay = () => useShellLayoutStore.getState().setSidebarOverlay(false);

/** A link to the page that is open changes no path. */
function uncoverAfterLink({ target }: MouseEvent) {
  if ((target as Element).closest('a')) useShellLayoutStore.getState().uncoverPage();
}

/** Closes the overlay with the page that it was opened on, and by Escape. */
function useOverlayEnd(open: boolean) {
  const { pathname, search } = useLocation();
  useEffect(closeOverlay, [pathname, search]);
  useCloseByEscape(open, closeOverlay);
}

/** The button that had the focus goes away with the old form of the sidebar; the one in its place takes over. */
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
  /** On a phone it is a top bar that opens the sidebar as a sheet. */
  mobile: boolean;
}

/** The left column of the workspace frame. */
export function WorkspaceSidebar({ mobile }: WorkspaceSidebarProps) {
  const { t } = useTranslation();
  const model = useWorkspaceSidebarModel();
  const sides = useWorkspaceSides();
  const overlay = useShellLayoutStore(({ sidebarOverlay }) => sidebarOverlay);
  const collapsed = useShellLayoutStore(isSidebarCollapsed) && !mobile;
  const floating = overlay && !mobile;
  const toggleRef = useToggleFocus(floating);
  useOverlayEnd(floating);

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
          width={`min(${shellSidebarWidth.default / 16}rem, 88vw)`}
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
