/*
 * Shows the facts of a session in a sheet or a floating panel, depending on the width of the
 * screen, with the same content in both. The floating panel is rendered into the body, and
 * `holdAt` writes its position straight to the element's style, so moving it needs no React
 * render. Whether anything is open is up to the parent: Escape, a press outside and the link to
 * the session just call `onClose`.
 */
import { motion } from 'motion/react';
import { type ReactNode, useEffect, useEffectEvent, useLayoutEffect, useRef } from 'react';
import { createPortal } from 'react-dom';
import { Link } from 'react-router';
import { formatDayHeading } from '#i18n/dates.ts';
import { formatTimeOfDay } from '#i18n/formatTimeOfDay.ts';
import { useTranslation } from '#i18n/texts.ts';
import type { ConferenceSessionRecord } from '#models/conferences/session.ts';
import { appRoutes } from '#routing/paths.ts';
import { Button } from '#ui/base/Button.tsx';
import { Badge } from '#ui/common/Badge.tsx';
import { useMediaQuery } from '#ui/environment/mediaQuery.ts';
import { useCloseByEscape } from '#ui/environment/useCloseByEscape.ts';
import { oncePerFrame, onSizeChange } from '#ui/geometry/layoutChanges.ts';
import { FloatingSheet } from '#ui/sheet/FloatingSheet.tsx';
import { sessionState } from '../sessionState.ts';
import { speakerNames } from '../speakerNames.ts';
import { useConferenceLink } from '../useConferenceLink.ts';
import { type PeekSide, peekPlace, peekSide } from './peekPlacement.ts';

interface SessionPeekProps {
  slug: string;
  session: ConferenceSessionRecord;
  onClose: () => void;
}

/**
 * The order decides which badge wins: a live session shows as live even if it has minutes, and a
 * finished one with minutes shows those instead of its end.
 */
function StatusBadge({ session }: { session: ConferenceSessionRecord }) {
  const { t } = useTranslation();
  if (session.live) return <Badge tone="danger">{t('conference.liveBadge')}</Badge>;
  if (session.has_minutes) return <Badge tone="accent">{t('conference.minutesReady')}</Badge>;
  const isOver = sessionState(session) === 'done';
  return <Badge>{t(isOver ? 'conference.venueEnded' : 'conference.sessionUpcoming')}</Badge>;
}

function SessionFacts({ slug, session, onClose }: SessionPeekProps) {
  const { t } = useTranslation();
  const linkTo = useConferenceLink();
  const { session_id, description, starts_at, ends_at, track, room } = session;
  // Without an end, only the start remains, and `join` adds no dash.
  const times = [starts_at, ends_at].filter(Boolean).map((time) => formatTimeOfDay(time));
  const names = speakerNames(session);
  const location = [track, room].filter(Boolean).join(' · ');
  return (
    <div className="grid gap-2 text-sm text-muted">
      <p className="flex flex-wrap items-center gap-x-3 gap-y-1">
        <span>{formatDayHeading(starts_at)}</span>
        <span className="tabular-nums">{times.join(' – ')}</span>
        <StatusBadge session={session} />
      </p>
      {names && <p>{names}</p>}
      {location && <p>{location}</p>}
      {description && <p className="wrap-anywhere whitespace-pre-line text-ink">{description}</p>}
      <Button asChild size="sm" className="mt-1 justify-self-start">
        <Link {...linkTo(appRoutes.conferenceSession(slug, session_id))} onClick={onClose}>
          {t('conference.openSession')}
        </Link>
      </Button>
    </div>
  );
}

/** Keeps the panel next to its session while the page scrolls. Returns a function that removes the listeners. */
function holdAt(anchor: HTMLElement, panel: HTMLElement): () => void {
  // Chosen at the first placement and then kept, so the panel doesn't jump to the other side of
  // its session during scrolling.
  let side: PeekSide | undefined;
  function placePanel() {
    const at = anchor.getBoundingClientRect();
    // Offset sizes ignore transforms, so the shift of the opening animation doesn't distort them.
    const size = { width: panel.offsetWidth, height: panel.offsetHeight };
    // The client size of the root element leaves out classic scrollbars, so the panel doesn't end
    // up under one.
    const page = document.documentElement;
    const viewport = { width: page.clientWidth, height: page.clientHeight };
    side ??= peekSide(at, size, viewport);
    const { left, top, maxHeight } = peekPlace(at, size, viewport, side);
    Object.assign(panel.style, {
      left: `${left}px`,
      top: `${top}px`,
      maxHeight: `${maxHeight}px`,
    });
  }
  const placeSoon = oncePerFrame(placePanel);
  // The first placement can't wait for a frame: it runs within the layout effect, before the
  // browser paints the panel. Later changes are gathered by `placeSoon`.
  placePanel();
  const stopSizes = onSizeChange([panel], placeSoon);
  // Scroll events of inner elements don't bubble, so the listener captures them to follow any
  // scrolling container around the session. Removing it needs the same `true`.
  document.addEventListener('scroll', placeSoon, true);
  return () => {
    // Drops a placement that is still waiting, so none runs after the cleanup.
    placeSoon.cancel();
    stopSizes();
    document.removeEventListener('scroll', placeSoon, true);
  };
}

/**
 * The panel both starts from this state and leaves towards it.
 */
const away = { opacity: 0, y: -4 };

interface FloatingPeekProps {
  title: string;
  anchor: HTMLElement;
  onClose: () => void;
  children: ReactNode;
}

function FloatingPeek({ title, anchor, onClose, children }: FloatingPeekProps) {
  const panel = useRef<HTMLDialogElement>(null);
  useLayoutEffect(() => {
    // At this point the panel has no position yet, so focusing it without `preventScroll` could
    // scroll the page.
    panel.current!.focus({ preventScroll: true });
    return holdAt(anchor, panel.current!);
  }, [anchor]);
  // Escape gives the focus back to the session, so keyboard users continue where they were. A
  // press outside doesn't, because the focus then belongs to whatever was pressed.
  useCloseByEscape(true, () => {
    onClose();
    anchor.focus({ preventScroll: true });
  });
  // As an effect event, this sees the latest `onClose` and `anchor`, although the effect below
  // registers its listener only once.
  const closeOnPress = useEffectEvent(({ target }: PointerEvent) => {
    // A click on the session closes the panel by itself, so ignore presses there.
    const isInside = [anchor, panel.current!].some((part) => part.contains(target as Node));
    if (!isInside) onClose();
  });
  useEffect(() => {
    const listener = (event: PointerEvent) => closeOnPress(event);
    document.addEventListener('pointerdown', listener);
    return () => document.removeEventListener('pointerdown', listener);
  }, []);
  return createPortal(
    <motion.dialog
      ref={panel}
      open
      aria-label={title}
      tabIndex={-1}
      className="vl-session-peek"
      initial={away}
      animate={{ opacity: 1, y: 0 }}
      exit={away}
      transition={{ duration: 0.14, ease: 'easeOut' }}
    >
      <h3>{title}</h3>
      {children}
    </motion.dialog>,
    document.body,
  );
}

/** Shows details of a session in the calendar, in a panel next to the session or, on phones, in a sheet. */
export function ConferenceSessionPeek({
  anchor,
  ...about
}: SessionPeekProps & { anchor: HTMLElement }) {
  // Matches widths below 640 pixels.
  const onPhone = useMediaQuery('(max-width: 639px)');
  const { session, onClose } = about;
  const facts = <SessionFacts {...about} />;
  if (onPhone)
    return (
      <FloatingSheet open placement="bottom" title={session.title} onClose={onClose}>
        {facts}
      </FloatingSheet>
    );
  return (
    <FloatingPeek title={session.title} anchor={anchor} onClose={onClose}>
      {facts}
    </FloatingPeek>
  );
}
