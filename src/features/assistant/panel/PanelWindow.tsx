import { FocusScope } from 'radix-ui/internal';
import { type RefObject, useEffect, useEffectEvent, useRef, useState } from 'react';
import { useTranslation } from '#i18n/texts.ts';
import type { MomentContext } from '#routing/assistantTask.ts';
import { BrandMark } from '#ui/brand/BrandMark.tsx';
import { closesByEscape, stackLayers } from '#ui/environment/useCloseByEscape.ts';
import { ResizeHandle } from '#ui/geometry/ResizeHandle.tsx';
import { drawerWidth, shownDrawerWidth, widestDrawer } from './drawerWidth.ts';
import { PanelButtons } from './PanelButtons.tsx';
import { PanelChat } from './PanelChat.tsx';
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
  /** The width of the page and the drawer together, in pixels. */
  availableWidth: number;
  defaultMoment?: MomentContext;
  onClose: () => void;
  onToggleFloating: () => void;
  onToggleCollapsed: () => void;
}

/** `AssistantPanel` moves the focus itself when the panel opens or closes. */
const preventAutoFocus = (event: Event) => event.preventDefault();

/**
 * Closes the panel when the user presses Escape. If Escape closes something else first, such as a file in the panel or a
 * menu on the page, the panel stays open.
 */
function usePanelEscape(
  panel: RefObject<HTMLElement | null>,
  { open, placement, onClose }: PanelWindowProps,
  layersInPanel: ReturnType<typeof stackLayers>,
): void {
  const closeByEscape = useEffectEvent((event: KeyboardEvent) => {
    if (event.key !== 'Escape' || event.defaultPrevented || layersInPanel.isAnyOpen()) return;
    const isBesidePage = placement === 'drawer' || placement === 'floating';
    if (isBesidePage && closesByEscape()) return;
    const dialogs = panel.current!.ownerDocument.querySelectorAll(
      '[aria-modal="true"], dialog[open]',
    );
    if ([...dialogs].some((dialog) => dialog !== panel.current)) return;
    event.preventDefault();
    onClose();
  });
  useEffect(() => {
    if (!open) return undefined;
    const page = panel.current!.ownerDocument;
    const listen = (event: KeyboardEvent) => closeByEscape(event);
    page.addEventListener('keydown', listen);
    return () => page.removeEventListener('keydown', listen);
  }, [open, placement, panel]);
}

/** Shows the panel of the assistant with the chat. */
export function PanelWindow(props: PanelWindowProps) {
  const { open, placement, collapsed, availableWidth, defaultMoment, onClose } = props;
  const { t } = useTranslation();
  const panel = useRef<HTMLDivElement>(null);
  const [actions, setActions] = useState<HTMLElement | null>(null);
  const [layers] = useState(stackLayers);
  usePanelEscape(panel, props, layers);
  const drag = useDraggablePosition(panel, open && placement === 'floating');
  const [chosenWidth, setChosenWidth] = useState(drawerWidth.default);
  const width = shownDrawerWidth(chosenWidth, availableWidth);
  const isOverlay = placement === 'overlay';

  return (
    <>
      {open && isOverlay && (
        <button
          type="button"
          tabIndex={-1}
          aria-hidden
          className="fixed inset-0 z-70 bg-black/35"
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
              onResize={setChosenWidth}
              onReset={() => setChosenWidth(drawerWidth.default)}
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
              onToggleFloating={props.onToggleFloating}
              onToggleCollapsed={props.onToggleCollapsed}
              onClose={onClose}
            />
          </header>
          <div hidden={collapsed} className="vl-assistant-panel__body">
            {actions && (
              <PanelChat
                visible={open && !collapsed}
                inOwnWindow={placement === 'window'}
                layers={layers}
                actions={actions}
                defaultMoment={open ? defaultMoment : undefined}
              />
            )}
          </div>
        </div>
      </FocusScope.FocusScope>
    </>
  );
}
