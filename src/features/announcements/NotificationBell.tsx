/*
 * Renders a bell button with an optional dot and swings the bell on a click or, as a reminder, at
 * intervals. Both ways use `ring`, which keeps the running animation in a ref so that it can be
 * cancelled. Nothing swings while the page is hidden or the user prefers reduced motion.
 */
import { useCallback, useEffect, useRef } from 'react';
import { cn } from '#ui/base/cn.ts';
import { IconButton } from '#ui/base/IconButton.tsx';
import { useReducedMotion } from '#ui/environment/reducedMotion.ts';
import { BellIcon } from '#ui/icons/icons.ts';

export interface NotificationBellProps {
  label: string;
  /** Whether the bell has a dot. */
  hasPending: boolean;
  /** Whether the bell swings from time to time while it has a dot. */
  remind: boolean;
  compact?: boolean;
  onClick: () => void;
}

/**
 * The angles start and end at 0, so the bell comes to rest upright.
 */
const swing = [0, -16, 14, -10, 7, 0].map((degrees) => ({ transform: `rotate(${degrees}deg)` }));
const ringAgainAfterMs = 20_000;

export function NotificationBell({
  label,
  hasPending,
  remind,
  compact = false,
  onClick,
}: NotificationBellProps) {
  const reducedMotion = useReducedMotion();
  const bell = useRef<SVGSVGElement>(null);
  const ringing = useRef<Animation>(undefined);
  const ring = useCallback(() => {
    // Cancels a swing that is still running, so that quick clicks restart it instead of stacking
    // animations.
    ringing.current?.cancel();
    if (reducedMotion || document.hidden) return;
    ringing.current = bell.current?.animate(swing, { duration: 600, easing: 'ease-in-out' });
  }, [reducedMotion]);

  const reminds = hasPending && remind && !reducedMotion;
  useEffect(() => {
    if (!reminds) return undefined;
    let timer: ReturnType<typeof setInterval> | undefined;
    // Clears the old timer first, so there is never more than one. After the page becomes visible
    // again, a full 20 seconds pass before the next swing.
    function updateTimer(): void {
      clearInterval(timer);
      if (document.hidden) ringing.current?.cancel();
      else timer = setInterval(ring, ringAgainAfterMs);
    }
    updateTimer();
    document.addEventListener('visibilitychange', updateTimer);
    return () => {
      clearInterval(timer);
      document.removeEventListener('visibilitychange', updateTimer);
    };
  }, [reminds, ring]);
  // Kept apart from the timer's effect, so that a swing started by a click can finish when the dot
  // disappears.
  useEffect(() => () => ringing.current?.cancel(), [reducedMotion]);

  return (
    <IconButton
      aria-label={label}
      className={cn(
        'vl-reach relative rounded-md text-muted hover:bg-surface hover:text-ink',
        compact ? 'size-8' : 'size-9',
      )}
      onClick={() => {
        ring();
        onClick();
      }}
    >
      <BellIcon ref={bell} size={compact ? 17 : 20} className="origin-[50%_20%]" />
      {hasPending && (
        <span
          aria-hidden
          className="absolute top-1.5 right-1.5 size-2 rounded-full bg-accent ring-2 ring-panel"
        />
      )}
    </IconButton>
  );
}
