import { singleFlight } from '#base/singleFlight.ts';
import { currentSessionGeneration } from '#transport/session/generation.ts';
import { growthApi } from '../api.ts';
import type { GrowthFeedbackRecord } from './records.ts';

/** Loads the user's unread messages about earned points. Simultaneous calls share one request. */
export const fetchUnreadFeedback: (userId: number) => Promise<GrowthFeedbackRecord[]> =
  singleFlight(
    (_userId: number) => growthApi.listGrowthFeedback(),
    (userId) => `${currentSessionGeneration()} ${userId}`,
  );
