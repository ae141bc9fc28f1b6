import { FocusScope } from 'radix-ui/internal';
import { useEffect, useEffectEvent, useRef, useState } from 'react';
import { FieldsSeenContext } from '#features/dictation/fieldsSeen.ts';
import type { MomentContext } from '#routing/assistantTask.ts';
import { useTranslation } from '#i18n/texts.ts';
import { BrandMark } from '#ui/brand/BrandMark.tsx';
import { closesByEscape, stackLayers, LayersContext } from '#ui/environment/useCloseByEscape.ts';
import { ResizeHandle } from '#ui/geometry/ResizeHandle.tsx';
import { SheetContainerContext } from '#ui/sheet/sheetContainer.ts';
import { ToastProvider } from '#ui/toast/ToastProvider.tsx';
import { EmbeddedChat } from '../chat/EmbeddedChat.ts';
import { drawerWidth, widestDrawer } from './drawerWidth.ts';
import { PanelButtons } from './PanelButtons.tsx';
import { useDraggablePosition } from './useDraggablePosition.ts';

/**
 * `drawer` is beside the page, `overlay` covers the page, `floating` is where the user drags the panel, and `window` is
 * a separate window.
 */
export type Placement = 'drawer' | 'overlay' | 'floating' | 'window';

interface PanelWindowProps {
  open: boolean;
  placement: Placement;
  collapsed: boolean;
  /** The width of the drawer in pixels. */
  width: number;
  availableWidth: number;
  defaultMoment?: MomentContext;
  onResize: (width: number) => void;
  onClose: () => void;
  onToggleFloating: () => void;
  onToggleCollapsed: () => void;
}

/** `AssistantPanel` moves the focus itself when the panel opens or closes. */
const preventAutoFocus = (event: Event) => event.preventDefault();

/** Shows the panel of the assistant with the chat. */
export function PanelWindow({
  open,
  placement,
  collapsed,
  width,
  availableWidth,
  defaultMoment,
  onResize,
  onClose,
  onToggleFloating,
  onToggleCollapsed,
}: PanelWindowProps) {
  const { t } = useTranslation();
  const panel = useRef<HTMLDivElement>(null);
  const [actions, setActions] = useState<HTMLElement | null>(null);
  const [popups, setPopups] = useState<HTMLElement | null>(null);
  const drag = useDraggablePosition(panel, open && placement === 'floating');
  const isOverlay = placement === 'overlay';
  const [layers] = useState(stackLayers);
  const visibleLayers = open && !collapsed && placement !== 'window' ? layers : undefined;

  const closeByEscape = useEffectEvent((event: KeyboardEvent) => {
    const page = panel.current!.ownerDocument;
    const dialogs = page.querySelectorAll('[aria-modal="true"], dialog[open]');
    const isOverPanel = [...dialogs].some((dialog) => dialog !== panel.current);
    // Don't close the panel if Escape closes something else first, such as a file in the panel or a menu on the page.
    const hasOpenLayer =
      layers.isAnyOpen() || (placement !== 'window' && !isOverlay && closesByEscape());
    if (event.key !== 'Escape' || event.defaultPrevented || isOverPanel || hasOpenLayer) return;
    event.preventDefault();
    onClose();
  });
  useEffect(() => {
    if (!open) return undefined;
    const page = panel.current!.ownerDocument;
    const listen = (event: KeyboardEvent) => closeByEscape(event);
    page.addEventListener('keydown', listen);
    return () => page.removeEventListener('keydown', listen);
  }, [open, placement]);

  return (
    <>
      {open && isOverlay && (
        <button
          type="button"
          tabIndex={-1}
          aria-hidden
          className="vl-assistant-backdrop"
          onClick={onClose}
        />
      )}
      <FocusScope.FocusScope
        asChild
        // The page behind an overlay is inert, so Tab moves from the last button back to the first.
        loop={isOverlay}
        onMountAutoFocus={preventAutoFocus}
        onUnmountAutoFocus={preventAutoFocus}
      >
        <div
          ref={panel}
          // Don't use a native dialog, because it would have to be closed and reopened each time the panel moves.
          // oxlint-disable-next-line jsx-a11y/prefer-tag-over-role
          role="dialog"
          aria-label={t('assistant.title')}
          aria-modal={isOverlay || undefined}
          hidden={!open}
          data-placement={placement}
          data-collapsed={collapsed || undefined}
          data-dragged={drag.position !== undefined || undefined}
          className="vl-assistant-panel"
          style={{ ...drag.position, width: placement === 'drawer' ? width : undefined }}
        >
          {placement === 'drawer' && (
            <ResizeHandle
              edge="start"
              width={width}
              min={drawerWidth.min}
              max={widestDrawer(availableWidth)}
              keyStep={drawerWidth.keyStep}
              label={t('assistant.resize')}
              onResize={onResize}
              onReset={() => onResize(drawerWidth.default)}
            />
          )}
          <header className="vl-assistant-panel__header" {...drag.handlers}>
            {collapsed && (
              <span className="flex items-center gap-2 pl-2 font-semibold">
                <BrandMark size={20} />
                {t('assistant.title')}
              </span>
            )}
            <span ref={setActions} hidden={collapsed} className="flex" />
            <span className="flex-1" />
            <PanelButtons
              floating={placement === 'floating' || placement === 'window'}
              collapsed={collapsed}
              onToggleFloating={onToggleFloating}
              onToggleCollapsed={onToggleCollapsed}
              onClose={onClose}
            />
          </header>
          <div hidden={collapsed} className="vl-assistant-panel__body">
            <div ref={setPopups} />
            <SheetContainerContext value={(placement === 'window' && popups) || undefined}>
              <LayersContext value={visibleLayers}>
                <FieldsSeenContext value={open && !collapsed}>
                  <ToastProvider>
                    {actions && (
                      <EmbeddedChat
                        kind="panel"
                        historyContainer={actions}
                        defaultMomentReference={open ? defaultMoment : undefined}
                      />
                    )}
                  </ToastProvider>
                </FieldsSeenContext>
              </LayersContext>
            </SheetContainerContext>
          </div>
        </div>
      </FocusScope.FocusScope>
    </>
  );
}
