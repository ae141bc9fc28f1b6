import { useEffect, useEffectEvent, useRef, useState } from 'react';
import { sessionGuard } from '#transport/session/generation.ts';
import { isDialogOpen } from '#ui/environment/isDialogOpen.ts';
import { useDialogTurn } from '#ui/dialogQueue/useDialogTurn.ts';
import { lazyPart } from '#ui/page/lazyPart.tsx';
import { readGrowthHome } from '../accountGrowth.ts';
import { growthApi } from '../api.ts';
import { announceGrowthNews } from '../growthNews.ts';
import { fetchUnreadFeedback } from './fetchUnreadFeedback.ts';
import { pollFeedback } from './pollFeedback.ts';
import type { GrowthFeedbackRecord } from './records.ts';

const GrowthFeedbackToast = lazyPart(
  'growth-feedback',
  async () => (await import('./GrowthFeedbackToast.tsx')).GrowthFeedbackToast,
);

const shortPulseMs = 18;

/** The account shows the level, too, and an open page of the programme all that has changed. */
async function tellGrowth(): Promise<void> {
  const isSameSession = sessionGuard();
  const home = await readGrowthHome().catch(() => undefined);
  if (home && isSameSession()) announceGrowthNews(home);
}

interface GrowthFeedbackHostProps {
  userId: number;
  /** Something goes on that nothing may cover: a recording, or a moment that is being opened. */
  busy: boolean;
}

/** Tells the user what they have earned, one thing at a time and in a pause. */
export function GrowthFeedbackHost({ userId, busy }: GrowthFeedbackHostProps) {
  const [feedback, setFeedback] = useState<GrowthFeedbackRecord>();
  const seen = useRef(new Set<string>());
  const isVisible = useDialogTurn(feedback !== undefined && !busy);

  const mayShow = useEffectEvent(
    () => !document.hidden && navigator.onLine && !feedback && !busy && !isDialogOpen(),
  );
  useEffect(
    () =>
      pollFeedback({
        async fetchUnread() {
          const unread = await fetchUnreadFeedback(userId);
          // Else its time on the page would begin before it can be seen.
          if (unread.length > 0) await GrowthFeedbackToast.preload();
          return unread;
        },
        mayShow: () => mayShow(),
        take(unread) {
          const news = unread.find(({ feedback_id }) => !seen.current.has(feedback_id));
          setFeedback(news);
          if (news) void tellGrowth();
        },
      }),
    [userId],
  );

  function close(): void {
    if (!feedback) return;
    const { feedback_id: id } = feedback;
    seen.current.add(id);
    setFeedback(undefined);
    // Once shown it does not come back here, whether or not the service learns of it.
    growthApi.acknowledgeGrowthFeedback(id).catch(() => {});
  }
  useEffect(() => {
    // Missing on many devices, and refused with a complaint before the first touch.
    if (isVisible && navigator.userActivation?.hasBeenActive) navigator.vibrate?.(shortPulseMs);
  }, [isVisible]);

  return isVisible && feedback && <GrowthFeedbackToast feedback={feedback} onClose={close} />;
}
