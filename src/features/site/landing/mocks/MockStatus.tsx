/*
 * Fills the status bar of a scene. Until the summary is wrapped up it shows a live label with a
 * running clock, and afterwards a check mark with a closing text. The clock keeps its own time,
 * apart from the steps of the scene, and shares only the pause with them.
 */
import { useEffect, useRef, useState } from 'react';
import { useTranslation } from '#i18n/texts.ts';
import { observeVisibility } from '#ui/environment/observeVisibility.ts';
import { CheckIcon } from '#ui/icons/icons.ts';
import { formatElapsed } from './formatElapsed.ts';

interface ElapsedClockProps {
  startSeconds: number;
  paused: boolean;
}

/** Shows the recording time. The clock runs only while it is visible. */
function ElapsedClock({ startSeconds, paused }: ElapsedClockProps) {
  const clock = useRef<HTMLSpanElement>(null);
  // The initial value counts only on mount. A pause keeps the time reached, since only the effect
  // below runs again.
  const [elapsed, setElapsed] = useState(startSeconds);

  useEffect(() => {
    if (paused) return undefined;
    let timer: ReturnType<typeof setInterval> | undefined;
    const stopFollowing = observeVisibility(clock.current!, (isSeen) => {
      // Each report replaces the interval, so two never run together and count double.
      clearInterval(timer);
      // The updater form reads the latest time, so the effect needn't depend on `elapsed` and
      // restart every second.
      if (isSeen) timer = setInterval(() => setElapsed((seconds) => seconds + 1), 1000);
    });
    return () => {
      stopFollowing();
      clearInterval(timer);
    };
  }, [paused]);

  return (
    <span ref={clock} className="tabular-nums">
      {formatElapsed(elapsed)}
    </span>
  );
}

interface MockStatusProps {
  wrapped: boolean;
  /** The recording time when the scene begins. */
  startSeconds: number;
  paused: boolean;
}

/** Shows that the scene is being recorded, or that its summary is complete. */
export function MockStatus({ wrapped, startSeconds, paused }: MockStatusProps) {
  const { t } = useTranslation();
  // This branch unmounts the clock, so it starts from `startSeconds` again when the scene repeats.
  // A scene without a wrap step, such as the conference, keeps counting across repeats.
  if (wrapped) {
    return (
      <>
        <CheckIcon size={15} className="text-accent" />
        {t('info.mock.summaryMeta')}
      </>
    );
  }
  return (
    <>
      <span className="size-2 rounded-full bg-danger" aria-hidden />
      {t('info.mock.liveLabel')}
      <ElapsedClock startSeconds={startSeconds} paused={paused} />
    </>
  );
}
