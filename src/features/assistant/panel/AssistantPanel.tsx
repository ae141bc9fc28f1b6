import { useEffect, useLayoutEffect, useRef, useState } from 'react';
import { createPortal } from 'react-dom';
import type { MomentContext } from '#routing/assistantTask.ts';
import { useTranslation } from '#i18n/texts.ts';
import { useTabletOrWider } from '#ui/environment/tabletOrWider.ts';
import { FloatingDock } from '#ui/geometry/FloatingDock.tsx';
import { SparklesIcon } from '#ui/icons/icons.ts';
import { drawerNeeds, drawerWidth, shownDrawerWidth } from './drawerWidth.ts';
import { PanelWindow, type Placement } from './PanelWindow.tsx';
import { useAssistantWindow } from './useAssistantWindow.ts';
import { useNudge } from './useNudge.ts';
import './panel.css';

export interface AssistantPanelProps {
  hidden: boolean;
  liftedForTabs: boolean;
  /** The moment that the page shows. */
  momentContext?: MomentContext;
  /** The element that holds the panel if there is room beside the page. */
  container: HTMLElement | null;
  /** The width of the page and the container together, in pixels. */
  availableWidth: number;
}

function makeHost(): HTMLElement {
  const host = document.createElement('div');
  host.style.display = 'contents';
  return host;
}

/**
 * Sets a class and fires an event while the assistant is open beside the page, so that pages can adapt their layout.
 */
function useDrawerSignal(open: boolean): void {
  useEffect(() => {
    if (!open) return undefined;
    const announce = (isOpen: boolean) => {
      document.body.classList.toggle('vl-assistant-drawer-open', isOpen);
      window.dispatchEvent(
        new CustomEvent('vorlane:assistant-drawer', { detail: { open: isOpen } }),
      );
    };
    announce(true);
    return () => announce(false);
  }, [open]);
}

/** Makes the page inert while the panel covers it. */
function useInertPage(inert: boolean): void {
  useEffect(() => {
    const page = inert ? document.querySelector<HTMLElement>('.vl-page') : null;
    if (!page) return undefined;
    const { inert: before } = page;
    page.inert = true;
    return () => void (page.inert = before);
  }, [inert]);
}

/** Begins a personal thread if the active thread belongs to a project, because the panel is for personal questions. */
async function leaveProject(): Promise<void> {
  const { useChatStore } = await import('../chat/chatStore.ts');
  const { threads, activeKey, beginThread } = useChatStore.getState();
  if (threads.find(({ key }) => key === activeKey)?.projectId) beginThread();
}

/**
 * Shows the assistant beside or over any page, or in a separate window. The chat keeps its state when the panel moves,
 * because its element moves with it.
 */
export function AssistantPanel({
  hidden,
  liftedForTabs,
  momentContext,
  container,
  availableWidth,
}: AssistantPanelProps) {
  const { t } = useTranslation();
  const isWide = useTabletOrWider();
  const [host] = useState(makeHost);
  const launcher = useRef<HTMLButtonElement>(null);
  const [used, setUsed] = useState(false);
  const [wantsOpen, setWantsOpen] = useState(false);
  const [floating, setFloating] = useState(false);
  const [collapsed, setCollapsed] = useState(false);
  const [dragging, setDragging] = useState(false);
  const [wantedWidth, setWantedWidth] = useState(drawerWidth.default);
  const [defaultMoment, setDefaultMoment] = useState<MomentContext>();
  const ownWindow = useAssistantWindow(() => setWantsOpen(false));

  const docked: Placement = isWide && availableWidth >= drawerNeeds ? 'drawer' : 'overlay';
  const floatingPlace: Placement = ownWindow.exists ? 'window' : 'floating';
  const placement = floating ? floatingPlace : docked;
  if (wantsOpen && hidden && placement !== 'window') setWantsOpen(false);
  const open = wantsOpen && (!hidden || placement === 'window');

  const parent =
    (placement === 'window' && ownWindow.host) ||
    (placement === 'drawer' && container) ||
    document.body;
  useLayoutEffect(() => {
    if (host.parentElement !== parent) parent.append(host);
  }, [host, parent]);
  useEffect(() => () => host.remove(), [host]);
  useDrawerSignal(open && placement === 'drawer');
  useInertPage(open && placement === 'overlay');
  const nudge = useNudge(!hidden && !open && !dragging);

  const focusPanel = () =>
    requestAnimationFrame(() => host.querySelector<HTMLElement>('button:enabled')?.focus());

  function show(): void {
    if (placement === 'window' && !ownWindow.open(() => setFloating(false))) return;
    // Ignore a failure, because the chat shows it.
    leaveProject().catch(() => {});
    setDefaultMoment(momentContext && { id: momentContext.id, title: momentContext.title });
    setUsed(true);
    setWantsOpen(true);
    setCollapsed(false);
    focusPanel();
  }

  function close(): void {
    setWantsOpen(false);
    if (placement === 'window') void ownWindow.control('close');
    requestAnimationFrame(() => launcher.current?.focus());
  }

  function toggleFloating(): void {
    if (floating) ownWindow.close();
    else if (ownWindow.exists && !ownWindow.open(() => setFloating(false))) return;
    setFloating(!floating);
    setCollapsed(false);
  }

  async function toggleCollapsed(): Promise<void> {
    const isDone =
      placement !== 'window' || (await ownWindow.control(collapsed ? 'expand' : 'collapse'));
    if (isDone) setCollapsed(!collapsed);
  }

  return (
    <>
      {!hidden && (
        <FloatingDock
          label={t('assistant.open')}
          title={t('assistant.hint')}
          liftedForTabs={liftedForTabs}
          restingClass="bottom-[calc(env(safe-area-inset-bottom)+76px)]"
          className="vl-dock-button"
          invisible={open}
          buttonRef={launcher}
          onDraggingChange={setDragging}
          onOpen={show}
          hint={
            nudge && (
              <button type="button" className="vl-dock-nudge" onClick={show}>
                {t(`assistant.nudges.${nudge}`)}
              </button>
            )
          }
        >
          <SparklesIcon size={18} />
          {t('nav.chat')}
        </FloatingDock>
      )}
      {used &&
        createPortal(
          <PanelWindow
            open={open}
            placement={placement}
            collapsed={collapsed && floating}
            width={shownDrawerWidth(wantedWidth, availableWidth)}
            availableWidth={availableWidth}
            defaultMoment={defaultMoment}
            onResize={setWantedWidth}
            onClose={close}
            onToggleFloating={toggleFloating}
            onToggleCollapsed={() => void toggleCollapsed()}
          />,
          host,
        )}
    </>
  );
}
