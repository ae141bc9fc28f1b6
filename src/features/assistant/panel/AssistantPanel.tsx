import { useEffect, useLayoutEffect, useRef, useState } from 'react';
import { createPortal } from 'react-dom';
import { useTranslation } from '#i18n/texts.ts';
import type { MomentContext } from '#routing/assistantTask.ts';
import { useTabletOrWider } from '#ui/environment/tabletOrWider.ts';
import { useWasTrue } from '#ui/environment/useWasTrue.ts';
import { FloatingDock } from '#ui/geometry/FloatingDock.tsx';
import { SparklesIcon } from '#ui/icons/icons.ts';
import { useChatStore } from '../chat/chatStore.ts';
import { drawerNeeds } from './drawerWidth.ts';
import { PanelWindow, type Placement } from './PanelWindow.tsx';
import { useAssistantWindow } from './useAssistantWindow.ts';
import { useNudge } from './useNudge.ts';
import './panel.css';

export interface AssistantPanelProps {
  /** Whether the button that opens the panel is hidden. An open panel then closes, unless it is in a separate window. */
  hidden: boolean;
  /** Whether the button floats above the tab bar of the page. */
  liftedForTabs: boolean;
  /** The moment that the page shows. */
  momentContext?: MomentContext;
  /** The element that holds the panel if there is room beside the page. */
  container: HTMLElement | null;
  /** The width of the page and the container together, in pixels. */
  availableWidth: number;
}

/** Returns an element inside `parent`. If `parent` changes, the element moves there and keeps its content. */
function useMovableElement(parent: HTMLElement): HTMLElement {
  const [element] = useState(() => {
    const created = document.createElement('div');
    created.style.display = 'contents';
    return created;
  });
  useLayoutEffect(() => {
    if (element.parentElement !== parent) parent.append(element);
  }, [element, parent]);
  useEffect(() => () => element.remove(), [element]);
  return element;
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
function leaveProject(): void {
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
  const launcher = useRef<HTMLButtonElement>(null);
  const [open, setOpen] = useState(false);
  const wasOpened = useWasTrue(open);
  /** A collapsed panel also floats, but shows only its header. */
  const [mode, setMode] = useState<'docked' | 'floating' | 'collapsed'>('docked');
  const [dragging, setDragging] = useState(false);
  const [defaultMoment, setDefaultMoment] = useState<MomentContext>();
  const ownWindow = useAssistantWindow({
    onClosedByUser: () => setOpen(false),
    onRefused: () => setMode('docked'),
  });

  const docked: Placement = isWide && availableWidth >= drawerNeeds ? 'drawer' : 'overlay';
  const floating: Placement = ownWindow.exists ? 'window' : 'floating';
  const placement = mode === 'docked' ? docked : floating;
  if (open && hidden && placement !== 'window') setOpen(false);

  const host = useMovableElement(
    (placement === 'window' && ownWindow.host) ||
      (placement === 'drawer' && container) ||
      document.body,
  );
  useDrawerSignal(open && placement === 'drawer');
  useInertPage(open && placement === 'overlay');
  const nudge = useNudge(!hidden && !open && !dragging);

  function show(): void {
    if (placement === 'window' && !ownWindow.open()) return;
    leaveProject();
    setDefaultMoment(momentContext && { id: momentContext.id, title: momentContext.title });
    setOpen(true);
    if (mode === 'collapsed') setMode('floating');
    requestAnimationFrame(() =>
      host.querySelector<HTMLElement>('[role=dialog] button:enabled')?.focus(),
    );
  }

  function close(): void {
    setOpen(false);
    if (placement === 'window') void ownWindow.control('close');
    requestAnimationFrame(() => launcher.current?.focus());
  }

  function dock(): void {
    ownWindow.close();
    setMode('docked');
  }

  function float(): void {
    if (!ownWindow.exists || ownWindow.open()) setMode('floating');
  }

  async function toggleCollapsed(): Promise<void> {
    const next = mode === 'collapsed' ? 'floating' : 'collapsed';
    const action = next === 'collapsed' ? 'collapse' : 'expand';
    const isDone = placement !== 'window' || (await ownWindow.control(action));
    // The user may have docked the panel in the meantime.
    if (isDone) setMode((now) => (now === 'docked' ? now : next));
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
      {wasOpened &&
        createPortal(
          <PanelWindow
            open={open}
            placement={placement}
            collapsed={mode === 'collapsed'}
            availableWidth={availableWidth}
            defaultMoment={defaultMoment}
            onClose={close}
            onToggleFloating={mode === 'docked' ? float : dock}
            onToggleCollapsed={() => void toggleCollapsed()}
          />,
          host,
        )}
    </>
  );
}
