/*
 * Connects a floating button with a chat panel that is rendered into the body of the page. The
 * parent owns the `open` state, and the button, the nudge and Escape only ask for a change through
 * `onOpenChange`. An effect follows each change and moves the focus into the panel or back to the
 * button. The chat stays mounted while the panel is closed, so its state survives.
 */
import { type ReactNode, useEffect, useId, useRef } from 'react';
import { createPortal } from 'react-dom';
import { useTranslation } from '#i18n/texts.ts';
import { useCloseByEscape } from '#ui/environment/useCloseByEscape.ts';
import { FloatingDock } from '#ui/geometry/FloatingDock.tsx';
import { MessageCircleIcon, XIcon } from '#ui/icons/icons.ts';
import { useLasting } from '#ui/status/useLasting.ts';
import './tools.css';

const nudgeTimeMs = 3600;

/** Draws attention to the closed assistant for a few seconds. */
function Nudge({ onOpen }: { onOpen: () => void }) {
  const { t } = useTranslation();
  // Once this turns true, the nudge renders nothing. The dock passes a nudge only while the panel
  // is closed.
  const isOver = useLasting(true, nudgeTimeMs);
  if (isOver) return null;
  return (
    <button type="button" className="vl-dock-nudge" onClick={onOpen}>
      {t('assistant.nudges.chat')}
    </button>
  );
}

interface ConferenceAssistantDockProps {
  open: boolean;
  onOpenChange: (open: boolean) => void;
  /** The chat with the assistant. */
  children: ReactNode;
}

/** Renders the floating button of the assistant, and the panel that it opens. */
export function ConferenceAssistantDock({
  open,
  onOpenChange,
  children,
}: ConferenceAssistantDockProps) {
  const { t } = useTranslation();
  const panelId = useId();
  const panel = useRef<HTMLDialogElement>(null);
  const toggle = useRef<HTMLButtonElement>(null);
  // Starts with the current value, so a dock that is first rendered closed doesn't pull the focus
  // to its button.
  const wasOpen = useRef(open);

  useEffect(() => {
    // Has to be read before the ref is overwritten in the next line. Only a change from open to
    // closed returns the focus.
    const isClosed = wasOpen.current && !open;
    wasOpen.current = open;
    if (isClosed) toggle.current?.focus({ preventScroll: true });
    if (!open) return undefined;
    // Waits for the next frame before focusing and scrolling. Without an enabled text field the
    // dialog itself gets the focus, which its `tabIndex` of -1 permits. The log is scrolled to its
    // end, so the latest messages show.
    const frame = requestAnimationFrame(() => {
      const field = panel.current?.querySelector<HTMLElement>('textarea:enabled');
      (field ?? panel.current)?.focus({ preventScroll: true });
      const messages = panel.current?.querySelector('[role="log"]');
      messages?.scrollTo({ top: messages.scrollHeight });
    });
    // Keeps a panel that closes before the frame arrives from taking the focus afterwards.
    return () => cancelAnimationFrame(frame);
  }, [open]);

  useCloseByEscape(open, () => onOpenChange(false));

  const Icon = open ? XIcon : MessageCircleIcon;
  return (
    <>
      <FloatingDock
        label={t('conference.chat.title')}
        liftedForTabs={false}
        bottomGap={16}
        restingClass="bottom-[max(16px,env(safe-area-inset-bottom))]"
        className="vl-dock-button max-sm:px-[13px]"
        buttonRef={toggle}
        panel={{ id: panelId, open }}
        onOpen={() => onOpenChange(!open)}
        hint={!open && <Nudge onOpen={() => onOpenChange(true)} />}
      >
        <Icon size={18} />
        {/* On phones, a button with text would cover the transcript. */}
        <span className="max-sm:hidden">{t('nav.chat')}</span>
      </FloatingDock>
      {createPortal(
        <dialog
          ref={panel}
          id={panelId}
          open={open}
          aria-label={t('conference.chat.title')}
          tabIndex={-1}
          className="vl-conference-assistant"
        >
          {children}
        </dialog>,
        document.body,
      )}
    </>
  );
}
