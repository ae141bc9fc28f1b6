import { useEffect, useEffectEvent, useRef, useState } from 'react';
import { singleFlight } from '#base/singleFlight.ts';
import { currentSessionGeneration, sessionGuard } from '#transport/session/generation.ts';
import { useDialogTurn } from '#ui/dialogQueue/useDialogTurn.ts';
import { isDialogOpen } from '#ui/environment/isDialogOpen.ts';
import { readGrowthHome } from '../accountGrowth.ts';
import { growthApi } from '../api.ts';
import { announceGrowthNews } from '../growthNews.ts';
import { GrowthFeedbackToast } from './GrowthFeedbackToast.tsx';
import { pollFeedback } from './pollFeedback.ts';
import type { GrowthFeedbackRecord } from './records.ts';

/** Loads the user's unread messages about earned points. Simultaneous calls share one request. */
const fetchUnreadFeedback: (userId: number) => Promise<GrowthFeedbackRecord[]> = singleFlight(
  (_userId: number) => growthApi.listGrowthFeedback(),
  (userId) => `${currentSessionGeneration()} ${userId}`,
);

const shortPulseMs = 18;

/** Loads the user's new level and points for the account menu, and passes them to an open growth page. */
async function refreshGrowth(): Promise<void> {
  const isSameSession = sessionGuard();
  const home = await readGrowthHome().catch(() => undefined);
  if (home && isSameSession()) announceGrowthNews(home);
}

interface GrowthFeedbackHostProps {
  userId: number;
  /** Set while a toast would disturb the user: during a recording, or while a moment opens. */
  busy: boolean;
}

/** Shows a toast for each action that has earned the user points. */
export function GrowthFeedbackHost({ userId, busy }: GrowthFeedbackHostProps) {
  const [feedback, setFeedback] = useState<GrowthFeedbackRecord>();
  const shownIds = useRef(new Set<string>());
  const isVisible = useDialogTurn(feedback !== undefined && !busy);

  const mayShow = useEffectEvent(
    () => !document.hidden && navigator.onLine && !feedback && !busy && !isDialogOpen(),
  );
  useEffect(
    () =>
      pollFeedback({
        fetchUnread: () => fetchUnreadFeedback(userId),
        mayShow: () => mayShow(),
        take(unread) {
          const newFeedback = unread.find(({ feedback_id }) => !shownIds.current.has(feedback_id));
          setFeedback(newFeedback);
          if (newFeedback) void refreshGrowth();
        },
      }),
    [userId],
  );

  function close(): void {
    if (!feedback) return;
    const { feedback_id: id } = feedback;
    shownIds.current.add(id);
    setFeedback(undefined);
    // Ignore errors, because `shownIds` keeps this toast from returning.
    growthApi.acknowledgeGrowthFeedback(id).catch(() => {});
  }
  useEffect(() => {
    // Vibrate only if the user has touched the page before, because Chrome logs an error otherwise.
    if (isVisible && navigator.userActivation?.hasBeenActive) navigator.vibrate?.(shortPulseMs);
  }, [isVisible]);

  return isVisible && feedback && <GrowthFeedbackToast feedback={feedback} onClose={close} />;
}
